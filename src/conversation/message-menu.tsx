import type { ReactNode } from "react";
import { Pressable } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from "react-native-reanimated";
import { useStore } from "zustand";

import { useChatSession } from "@/chat/store/chat-provider";
import { HoldMenu, readLongPress, type HoldMenuRow } from "@/design/panels/hold-menu";
import { SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { longPressable } from "@/platform/interaction/long-press";
import { analytics } from "@/utils/analytics";
import { copyMessage } from "@/utils/copy-message";

const MESSAGE_LONG_PRESS_MS = 600;

const WIDTH = 180;

/** The menu of all prompts. It opens at the one that was pressed long. */
export function MessageMenu() {
  const t = useText();
  const { messageMenu } = useChatSession();
  const target = useStore(messageMenu, (menu) => menu.target);
  const { text = "", onEdit } = target ?? {};
  const rows: HoldMenuRow[] = [
    {
      key: "copy",
      icon: "copy",
      label: t("common.copy"),
      onPress: () => {
        analytics.track({ name: "copy_user_message" });
        copyMessage(text);
      },
    },
  ];
  if (onEdit) {
    rows.push({
      key: "edit",
      icon: "edit",
      label: t("common.edit"),
      onPress: () => {
        analytics.track({ name: "edit_user_message" });
        onEdit();
      },
    });
  }
  return <HoldMenu anchor={target} onClose={() => messageMenu.setState({ target: null })} width={WIDTH} rows={rows} />;
}

const PRESSED_SCALE = 0.98;
const PRESS_MS = 110;

type MessageBubbleMenuProps = { text: string; onEdit?: () => void; children: ReactNode };

/** Opens the menu of a prompt after a long press on its bubble. */
export function MessageBubbleMenu({ text, onEdit, children }: MessageBubbleMenuProps) {
  const t = useText();
  const { messageMenu } = useChatSession();
  const scale = useSharedValue(1);
  const pressed = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return (
    <Pressable
      className="max-w-full"
      {...longPressable({
        onHold: (event) => messageMenu.setState({ target: { ...readLongPress(event), text, onEdit } }),
        actions: {
          copy: { label: t("common.copy"), run: () => copyMessage(text) },
          ...(onEdit && { edit: { label: t("common.edit"), run: onEdit } }),
        },
      })}
      accessibilityHint={t("composer.message.longPressForActions")}
      delayLongPress={MESSAGE_LONG_PRESS_MS}
      onPressIn={() => scale.set(withTiming(PRESSED_SCALE, { duration: PRESS_MS }))}
      onPressOut={() => scale.set(withSpring(1, SPRING.press))}
    >
      <Animated.View style={pressed}>{children}</Animated.View>
    </Pressable>
  );
}
