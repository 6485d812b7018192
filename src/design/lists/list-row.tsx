import { useRef, type ReactNode } from "react";
import { Pressable, View, type PressableProps } from "react-native";

import { useText } from "@/i18n";
import { longPressable } from "@/platform/interaction/long-press";
import { selectedState } from "@/platform/interaction/accessibility-props";

import { useIsHeld } from "../panels/held-view";
import { readLongPress, type HoldMenuAnchor } from "../panels/hold-menu";
import { cn } from "../text/cn";
import { Text, type TextTone } from "../text/text";

type ListRowProps = Omit<PressableProps, "children" | "className" | "onLongPress"> & {
  icon?: ReactNode;
  title: string;
  /** A second line. */
  detail?: string;
  /** A short text, or any view. */
  trailing?: ReactNode;
  /** What the row opens is on screen now. */
  isCurrent?: boolean;
  /** Wraps long texts instead of cutting them off. The trailing text moves to the next line if there is no room. */
  isWrapping?: boolean;
  tone?: TextTone;
  className?: string;
  /** Opens the row's menu. */
  onHold?: (at: HoldMenuAnchor) => void;
};

/**
 * A row of a list that reaches from edge to edge, such as the chats. Its content starts 20 points from the edge, like
 * the header's icon: give fields and texts above a list `px-5` to line them up.
 */
export function ListRow({
  icon,
  title,
  detail,
  trailing,
  isCurrent,
  isWrapping = false,
  tone = "default",
  className,
  onHold,
  ...props
}: ListRowProps) {
  const t = useText();
  const row = useRef<View>(null);
  const isHeld = useIsHeld(row);
  const layout = cn("mx-2 my-0.5 min-h-12 flex-row items-center gap-3 rounded-[10px] px-3 py-1.5", className);
  const numberOfLines = isWrapping ? undefined : 1;
  const texts = (
    <>
      <View className={cn("min-w-0", isWrapping ? "shrink" : "flex-1")}>
        <Text variant="body" tone={tone} weight={isCurrent ? "medium" : "regular"} numberOfLines={numberOfLines}>
          {title}
        </Text>
        {detail !== undefined && (
          <Text variant="footnote" tone="muted" numberOfLines={numberOfLines} className="max-w-full self-start">
            {detail}
          </Text>
        )}
      </View>
      {typeof trailing === "string" ? (
        <Text variant="footnote" tone="muted" className="shrink-0">
          {trailing}
        </Text>
      ) : (
        trailing
      )}
    </>
  );
  const content = (
    <>
      {icon}
      {isWrapping ? (
        <View className="flex-1 flex-row flex-wrap items-center justify-between gap-x-3">{texts}</View>
      ) : (
        texts
      )}
    </>
  );
  if (!props.onPress) {
    return (
      <View accessible className={layout}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      ref={row}
      role="button"
      className={cn(layout, "active:bg-accent", isCurrent && "bg-muted", isHeld && "bg-accent")}
      {...(isCurrent !== undefined && selectedState(isCurrent))}
      {...props}
      {...(onHold && {
        accessibilityHint: t("drawer.longPressHint"),
        ...longPressable({ onPress: props.onPress, onHold: (event) => onHold(readLongPress(event)) }),
      })}
    >
      {content}
    </Pressable>
  );
}
