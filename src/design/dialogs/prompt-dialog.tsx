import { useRef, useState } from "react";
import type { TextInput } from "react-native";
import type { SharedValue } from "react-native-reanimated";

import { useText } from "@/i18n";

import { TextField } from "../controls/text-field";
import { DIALOG_ENTER_MS, DIALOG_LEAVE_MS, DialogFrame } from "./dialog-frame";
import { usePresence } from "./presence";

export type PromptDialogProps = {
  visible: boolean;
  title: string;
  message?: string;
  /** Read only when the dialog opens, so that a later change doesn't replace what the user types. */
  initialValue?: string;
  placeholder?: string;
  /** For a longer text, such as a comment. */
  multiline?: boolean;
  confirmLabel: string;
  /** Gets the text without blanks at its ends; the caller checks it and hides the dialog. */
  onConfirm: (text: string) => void;
  onCancel: () => void;
};

export function PromptDialog(props: PromptDialogProps) {
  const { shown, isPresent, openCount, ...motion } = usePresence(
    props,
    props.visible,
    DIALOG_ENTER_MS,
    DIALOG_LEAVE_MS,
  );
  return isPresent ? <OpenPromptDialog key={openCount} {...shown} {...motion} /> : null;
}

function OpenPromptDialog({
  title,
  message,
  initialValue = "",
  placeholder,
  multiline,
  confirmLabel,
  progress,
  isLeaving,
  onConfirm,
  onCancel,
}: PromptDialogProps & { progress: SharedValue<number>; isLeaving: boolean }) {
  const t = useText();
  const field = useRef<TextInput>(null);
  const [text, setText] = useState(initialValue);
  return (
    <DialogFrame
      title={title}
      message={message}
      progress={progress}
      isLeaving={isLeaving}
      onDismiss={onCancel}
      onShow={() => field.current?.focus()}
      buttons={[
        { label: t("common.cancel"), onPress: onCancel },
        { label: confirmLabel, onPress: () => onConfirm(text.trim()) },
      ]}
    >
      <TextField
        ref={field}
        aria-label={title}
        className="pt-2"
        value={text}
        onChangeText={setText}
        placeholder={placeholder}
        multiline={multiline}
      />
    </DialogFrame>
  );
}
