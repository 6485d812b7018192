/*
 * Draws one row of a settings-like list and decides from its props whether it can be pressed.
 * `Row` builds the content once, with `RowLabel` for the texts unless children are given, then
 * puts it in a plain view, a pressable, or a pressable inside a link.
 */
import { Link, type Href } from "expo-router";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import type { ReactNode } from "react";
import { Pressable, View, type PressableProps } from "react-native";

import { cn } from "../text/cn";
import { Icon } from "../text/icon";
import { Text, type TextTone } from "../text/text";

type RowLabelProps = {
  label: string;
  value?: string;
  description?: string;
  tone?: TextTone;
  /** Stands beside the label and the value. */
  mark?: ReactNode;
};

/**
 * `value` and `description` are left out only when undefined.
 */
export function RowLabel({ label, value, description, tone = "default", mark }: RowLabelProps) {
  return (
    <View className="min-w-0 flex-1 gap-0.5 py-3">
      <View className="flex-row items-center gap-1">
        {/* Where both don't fit into a line, the value stands below: the label's words must not be broken for it. */}
        <View className="min-w-0 flex-1 flex-row flex-wrap items-center justify-between gap-x-3">
          <Text variant="body" tone={tone} className="max-w-full">
            {label}
          </Text>
          {value !== undefined && (
            <Text variant="subhead" tone="muted" numberOfLines={1} className="max-w-full">
              {value}
            </Text>
          )}
        </View>
        {mark}
      </View>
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
  // A press alone gives no chevron, as it may just act in place. With `value="Dark"` and `onPress`
  // there is one, and with `href` too, unless `trailing` takes its spot.
  const opensMore = href !== undefined || (value !== undefined && onPress);
  const chevron = opensMore && !trailing && <Icon icon={ChevronRight} className="size-4 text-muted-foreground" />;
  // `RowLabel` places the chevron beside its first line; children have no such slot, so it follows
  // them.
  const content = (
    <>
      {children ?? (label !== undefined && <RowLabel {...{ label, value, description, tone }} mark={chevron} />)}
      {children !== undefined && chevron}
      {trailing}
    </>
  );

  if (href === undefined && !onPress) return <View className={LAYOUT}>{content}</View>;
  // `props` come last, so a caller can replace the role.
  const pressable = (
    <Pressable role="button" onPress={onPress} className={cn(LAYOUT, "active:bg-accent")} {...props}>
      {content}
    </Pressable>
  );
  // `asChild` makes the link pass its navigation to the pressable instead of wrapping it in an
  // element of its own.
  return href === undefined ? (
    pressable
  ) : (
    <Link href={href} asChild>
      {pressable}
    </Link>
  );
}
