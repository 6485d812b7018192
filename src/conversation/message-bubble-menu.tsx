import type { ReactNode } from "react";
import { Pressable } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from "react-native-reanimated";

import { SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";

import { MESSAGE_LONG_PRESS_MS, openMessageMenu, useMessageAccessibility } from "./message-menu";

const PRESSED_SCALE = 0.98;
const PRESS_MS = 110;

type MessageBubbleMenuProps = { text: string; onEdit?: () => void; children: ReactNode };

/** Opens the message's menu when its bubble is held. */
export function MessageBubbleMenu({ text, onEdit, children }: MessageBubbleMenuProps) {
  const t = useText();
  const accessibility = useMessageAccessibility(text, onEdit);
  const scale = useSharedValue(1);
  const pressed = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return (
    <Pressable
      {...accessibility}
      accessibilityHint={t("composer.message.longPressForActions")}
      delayLongPress={MESSAGE_LONG_PRESS_MS}
      onLongPress={(event) => openMessageMenu(event, { text, onEdit })}
      onPressIn={() => scale.set(withTiming(PRESSED_SCALE, { duration: PRESS_MS }))}
      onPressOut={() => scale.set(withSpring(1, SPRING.press))}
    >
      <Animated.View style={pressed}>{children}</Animated.View>
    </Pressable>
  );
}
