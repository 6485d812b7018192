/*
 * Provides the two building blocks of a project's header: a pill that can be pressed, and a notice
 * with an optional button. Neither keeps state; texts, progress and handlers come from the caller.
 */
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { Pressable, View } from "react-native";

import { Spinner } from "@/design/controls/spinner";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { Text } from "@/design/text/text";

type BadgeProps = { icon: IconGlyph; label: string; onPress: () => void };

/** A pill that names something of the project, and opens it. */
export function Badge({ icon, label, onPress }: BadgeProps) {
  // The touch area reaches 4 points beyond the pill on each side, as the pill itself is low.
  return (
    <Pressable
      role="button"
      aria-label={label}
      hitSlop={4}
      className="h-9 flex-row items-center gap-1.5 rounded-full bg-muted pr-2.5 pl-3 active:opacity-60"
      onPress={onPress}
    >
      <Icon icon={icon} className="size-4 text-muted-foreground" />
      <Text variant="footnote" weight="medium" tone="default">
        {label}
      </Text>
      <Icon icon={ChevronRight} className="size-3.5 text-muted-foreground" />
    </Pressable>
  );
}

type BannerProps = {
  icon: IconGlyph;
  message: string;
  /**
   * Left out for a notice that merely informs, such as the one on an archived project.
   */
  action?: { label: string; isPending: boolean; onPress: () => void };
};

export function Banner({ icon, message, action }: BannerProps) {
  // The message has a minimum width and the row may wrap, so with large text the button moves to a
  // line of its own, where ml-auto keeps it at the end. While the action is pending the button is
  // disabled, which prevents a second start, and the spinner replaces its text; aria-label still
  // names it.
  return (
    <View className="flex-row flex-wrap items-center gap-3 rounded-2xl bg-muted px-4 py-3">
      <Icon icon={icon} className="size-4.5 shrink-0 text-muted-foreground" />
      <Text variant="footnote" tone="muted" className="min-w-32 flex-1">
        {message}
      </Text>
      {action && (
        <Pressable
          role="button"
          aria-label={action.label}
          aria-busy={action.isPending}
          disabled={action.isPending}
          hitSlop={12}
          className="ml-auto min-w-6 items-center active:opacity-60"
          onPress={action.onPress}
        >
          {action.isPending ? (
            <Spinner className="size-4" />
          ) : (
            <Text variant="footnote" weight="medium" tone="default">
              {action.label}
            </Text>
          )}
        </Pressable>
      )}
    </View>
  );
}
