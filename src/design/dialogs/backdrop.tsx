import { Pressable, StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";

type BackdropProps = {
  /** How far it darkens what lies beneath, 0 to 1. */
  strength: SharedValue<number>;
  /** Makes it a button for screen readers. Without it, what lies on the backdrop needs a button that closes it. */
  label?: string;
  onPress: () => void;
};

export function Backdrop({ strength, label, onPress }: BackdropProps) {
  const style = useAnimatedStyle(() => ({ opacity: strength.get() }));
  const isNamed = label !== undefined;
  return (
    <Animated.View style={[StyleSheet.absoluteFill, style]} className="bg-black/50">
      <Pressable
        className="flex-1 web:cursor-default"
        role={isNamed ? "button" : undefined}
        aria-label={label}
        accessible={isNamed}
        focusable={false}
        tabIndex={-1}
        onPress={onPress}
      />
    </Animated.View>
  );
}
