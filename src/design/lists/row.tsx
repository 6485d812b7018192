import { Link, type Href } from "expo-router";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import type { ReactNode } from "react";
import { Pressable, View, type PressableProps } from "react-native";

import { cn } from "../text/cn";
import { Icon } from "../text/icon";
import { Text, type TextTone } from "../text/text";

type RowLabelProps = { label: string; description?: string; tone?: TextTone };

export function RowLabel({ label, description, tone = "default" }: RowLabelProps) {
  return (
    <View className="min-w-0 flex-1 gap-0.5 py-3">
      <Text variant="body" tone={tone}>
        {label}
      </Text>
      {description !== undefined && (
        <Text variant="footnote" tone="muted">
          {description}
        </Text>
      )}
    </View>
  );
}

export type RowProps = Omit<PressableProps, "children" | "className"> & {
  label?: string;
  description?: string;
  value?: string;
  tone?: TextTone;
  trailing?: ReactNode;
  /** The screen that the row opens. */
  href?: Href;
  /** In place of the label and the description. */
  children?: ReactNode;
};

const LAYOUT = "flex-row items-center gap-3 pr-5 pl-4";

export function Row({ label, description, value, tone, trailing, href, onPress, children, ...props }: RowProps) {
  const content = (
    <>
      {children ?? (label !== undefined && <RowLabel label={label} description={description} tone={tone} />)}
      {(value !== undefined || href !== undefined) && (
        <View className="max-w-[45%] shrink-0 flex-row items-center gap-1">
          {value !== undefined && (
            <Text variant="subhead" tone="muted" numberOfLines={1} className="shrink">
              {value}
            </Text>
          )}
          {href !== undefined && <Icon icon={ChevronRight} className="size-4 shrink-0 text-muted-foreground" />}
        </View>
      )}
      {trailing}
    </>
  );

  if (href === undefined && !onPress) return <View className={LAYOUT}>{content}</View>;
  const pressable = (
    <Pressable role="button" onPress={onPress} className={cn(LAYOUT, "active:bg-accent")} {...props}>
      {content}
    </Pressable>
  );
  return href === undefined ? (
    pressable
  ) : (
    <Link href={href} asChild>
      {pressable}
    </Link>
  );
}
