import { Alert } from "react-native";

export type AlertButton = {
  label: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
};

/** Up to three buttons: more than that no phone shows. */
export type AlertContent = { title: string; message?: string; buttons?: readonly AlertButton[] };

export function showAlert({ title, message, buttons }: AlertContent): void {
  Alert.alert(
    title,
    message,
    buttons?.map(({ label, style, onPress }) => ({ text: label, style, onPress })),
    { cancelable: true },
  );
}
