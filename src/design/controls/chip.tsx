/*
 * Draws a pill that can be selected, with an optional glyph, and swaps its fill and text colours
 * when it is. It holds no state: a press gives haptic feedback and calls the caller, who passes
 * the new `isSelected`.
 */
import { Pressable } from "react-native";

import { selectedState } from "@/platform/interaction/accessibility-props";
import { hapticSelect } from "@/utils/haptics";

import { cn } from "../text/cn";
import { Icon, type IconGlyph } from "../text/icon";
import { Text } from "../text/text";

export type ChipProps = {
  label: string;
  icon?: IconGlyph;
  isSelected: boolean;
  onPress: () => void;
  className?: string;
};

export function Chip({ label, icon, isSelected, onPress, className }: ChipProps) {
  // The feedback comes first, so it doesn't wait for the work that `onPress` does.
  function press() {
    hapticSelect();
    onPress();
  }

  return (
    <Pressable
      role="button"
      {...selectedState(isSelected)}
      onPress={press}
      hitSlop={{ top: 6, bottom: 6 }}
      className={cn(
        "min-h-8 flex-row items-center gap-1.5 rounded-full px-3.5 active:opacity-70",
        isSelected ? "bg-foreground" : "bg-muted",
        className,
      )}
    >
      {icon && (
        <Icon
          icon={icon}
          className={cn("size-3.5 shrink-0", isSelected ? "text-background" : "text-muted-foreground")}
        />
      )}
      <Text variant="subhead" weight="medium" tone={isSelected ? "inverse" : "muted"}>
        {label}
      </Text>
    </Pressable>
  );
}
