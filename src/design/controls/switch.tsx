/*
 * Draws a switch whose thumb slides and grows as it turns on. It keeps no state: a press reports
 * the opposite of `value`, and the thumb moves only once the caller passes that value back.
 */
import { Pressable } from "react-native";
import Animated from "react-native-reanimated";

import { cn } from "../text/cn";
import { useReducedMotion } from "../theme/reduced-motion";

export type SwitchProps = {
  label: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
};

/**
 * The room left for the thumb: at 4 to a spacing unit, a width of 48 less 4 of border, 4 of
 * padding and the thumb's 20 leaves 20.
 */
const TRAVEL = 20;
const SLIDE_MS = 160;

/** Drawn here, because the switches of Android and of browsers look different. */
export function Switch({ label, value, onValueChange, disabled = false }: SwitchProps) {
  // With reduced motion the transition takes 0 ms, so the thumb jumps to its new place.
  const isStill = useReducedMotion();
  return (
    <Pressable
      role="switch"
      aria-label={label}
      aria-checked={value}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={10}
      onPress={() => onValueChange(!value)}
      className={cn(
        "h-7 w-12 justify-center rounded-full border-2 px-0.5",
        value ? "border-foreground bg-foreground" : "border-muted-foreground",
        disabled && "opacity-40",
      )}
    >
      <Animated.View
        className={cn("size-5 rounded-full", value ? "bg-background" : "bg-muted-foreground")}
        style={{
          transform: value ? [{ translateX: TRAVEL }, { scale: 1 }] : [{ translateX: 0 }, { scale: 0.7 }],
          transitionProperty: "transform",
          transitionDuration: isStill ? 0 : SLIDE_MS,
          transitionTimingFunction: "ease-out",
        }}
      />
    </Pressable>
  );
}
