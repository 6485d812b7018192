import { Alert } from "react-native";

import { afterSecondTap } from "./hurried-taps";

export type AlertButton = {
  label: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
};

/** Up to three buttons: more than that no phone shows. */
export type AlertContent = { title: string; message?: string; buttons?: readonly AlertButton[] };

export function showAlert({ title, message, buttons }: AlertContent): void {
  const choices = buttons?.map(({ label, style, onPress }) => ({ text: label, style, onPress }));
  afterSecondTap(() => Alert.alert(title, message, choices, { cancelable: true }));
}
