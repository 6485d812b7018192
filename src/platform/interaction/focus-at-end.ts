import type { TextInput } from "react-native";

/** Focuses a text field with the cursor at the end of its text, where a phone puts it by itself. */
export const focusAtEnd = (field: TextInput | null) => field?.focus();
