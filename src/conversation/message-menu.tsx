import type { ReactNode } from "react";
import { Pressable, type AccessibilityActionEvent, type GestureResponderEvent } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from "react-native-reanimated";
import { create } from "zustand";

import { HoldMenu, readLongPress, type HoldMenuRow } from "@/design/panels/hold-menu";
import { SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { copyText } from "@/platform/clipboard";
import { analytics } from "@/utils/analytics";
import { hapticSelect } from "@/utils/haptics";

const MESSAGE_LONG_PRESS_MS = 600;

const WIDTH = 180;

type MessageMenuTarget = {
  /** Where the finger was, on the page. */
  x: number;
  y: number;
  text: string;
  /** Missing while the message can't be edited. */
  onEdit?: () => void;
};

type MessageTargetState = {
  target: MessageMenuTarget | null;
  open: (target: MessageMenuTarget) => void;
  close: () => void;
};

/** The message whose menu is open. */
const useMessageTarget = create<MessageTargetState>()((set) => ({
  target: null,
  open: (target) => set({ target }),
  close: () => set({ target: null }),
}));

function copyMessage(text: string): void {
  copyText(text);
  hapticSelect();
}

function openMessageMenu(
  event: GestureResponderEvent,
  { text, onEdit }: Pick<MessageMenuTarget, "text" | "onEdit">,
): void {
  useMessageTarget.getState().open({ ...readLongPress(event), text, onEdit });
}

/** The menu's choices for those who can't hold a finger on the message. */
function useMessageAccessibility(text: string, onEdit?: () => void) {
  const t = useText();
  return {
    accessibilityActions: [
      { name: "copy", label: t("common.copy") },
      ...(onEdit ? [{ name: "edit", label: t("common.edit") }] : []),
    ],
    onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) => {
      if (nativeEvent.actionName === "copy") copyMessage(text);
      if (nativeEvent.actionName === "edit") onEdit?.();
    },
  };
}

/** The one menu of the conversation, at the message that was held. */
export function MessageMenu() {
  const t = useText();
  const { target, close } = useMessageTarget();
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
  return <HoldMenu anchor={target} onClose={close} width={WIDTH} rows={rows} />;
}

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
