import { Alert as SystemAlert } from "react-native";

import { afterDoubleTap } from "../interaction/accidental-taps";

export type AlertButton = {
  label: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
};

export type Alert = { title: string; message?: string; buttons: readonly AlertButton[] };

export function openAlert({ title, message, buttons }: Alert): void {
  const choices = buttons.map(({ label, style, onPress }) => ({ text: label, style, onPress }));
  afterDoubleTap(() => SystemAlert.alert(title, message, choices, { cancelable: true }));
}
