import type { TextInput } from "react-native";

/** Places the cursor in a field whose text has just been set. Left alone, it would jump to the end. */
export const placeCursor = (field: TextInput | null, position: number): void =>
  void setTimeout(() => field?.setSelection(position, position));
