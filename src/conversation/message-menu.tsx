import type { AccessibilityActionEvent, GestureResponderEvent } from "react-native";
import { create } from "zustand";

import { HoldMenu, readLongPress, type HoldMenuRow } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";
import { copyText } from "@/platform/clipboard";
import { analytics } from "@/utils/analytics";
import { hapticSelect } from "@/utils/haptics";

export const MESSAGE_LONG_PRESS_MS = 600;

const WIDTH = 180;

export type MessageMenuTarget = {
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
export const useMessageTarget = create<MessageTargetState>()((set) => ({
  target: null,
  open: (target) => set({ target }),
  close: () => set({ target: null }),
}));

export function copyMessage(text: string): void {
  copyText(text);
  hapticSelect();
}

export function openMessageMenu(
  event: GestureResponderEvent,
  { text, onEdit }: Pick<MessageMenuTarget, "text" | "onEdit">,
): void {
  useMessageTarget.getState().open({ ...readLongPress(event), text, onEdit });
}

/** The menu's choices for those who can't hold a finger on the message. */
export function useMessageAccessibility(text: string, onEdit?: () => void) {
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
