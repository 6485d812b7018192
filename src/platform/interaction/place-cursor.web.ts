import type { TextInput } from "react-native";

/** Places it before the next key is handled, and before the browser scrolls to the cursor. */
export const placeCursor = (field: TextInput | null, position: number): void =>
  queueMicrotask(() => (field as HTMLTextAreaElement | null)?.setSelectionRange(position, position));
