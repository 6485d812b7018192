import type { TextInput } from "react-native";

export const placeCursor = (field: TextInput | null, position: number): void =>
  void setTimeout(() => (field as HTMLTextAreaElement | null)?.setSelectionRange(position, position));
