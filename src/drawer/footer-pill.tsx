import { useState, type ReactNode } from "react";
import { Pressable } from "react-native";
import Animated, { type CSSTransitionProperties } from "react-native-reanimated";

const GROWTH: CSSTransitionProperties = {
  transitionProperty: "transform",
  transitionDuration: 150,
  transitionTimingFunction: "ease-in-out",
};

type FooterPillProps = { label: string; onPress: () => void; children: ReactNode };

/** A button that grows while it is pressed. */
export function FooterPill({ label, onPress, children }: FooterPillProps) {
  const [isPressed, setPressed] = useState(false);
  return (
    <Pressable
      role="button"
      aria-label={label}
      hitSlop={6}
      onPress={onPress}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
    >
      <Animated.View
        className="overflow-hidden rounded-full bg-muted"
        style={[GROWTH, { transform: [{ scale: isPressed ? 1.1 : 1 }] }]}
      >
        {children}
      </Animated.View>
    </Pressable>
  );
}
