import { useText } from "@/i18n";

import { DIALOG_ENTER_MS, DIALOG_LEAVE_MS, DialogFrame } from "./dialog-frame";
import { usePresence } from "./presence";

export type ConfirmDialogProps = {
  visible: boolean;
  title: string;
  message?: string;
  confirmLabel: string;
  /** Draws the button that confirms in red. */
  destructive?: boolean;
  /** The caller hides the dialog, here as in `onCancel`. */
  onConfirm: () => void;
  onCancel: () => void;
};

export function ConfirmDialog(props: ConfirmDialogProps) {
  const t = useText();
  const { shown, isPresent, ...motion } = usePresence(props, props.visible, DIALOG_ENTER_MS, DIALOG_LEAVE_MS);
  if (!isPresent) return null;
  return (
    <DialogFrame
      role="alertdialog"
      title={shown.title}
      message={shown.message}
      progress={motion.progress}
      isLeaving={motion.isLeaving}
      onDismiss={shown.onCancel}
      buttons={[
        { label: t("common.cancel"), onPress: shown.onCancel },
        { label: shown.confirmLabel, isDestructive: shown.destructive, onPress: shown.onConfirm },
      ]}
    />
  );
}
