/*
 * Focuses the field, puts the cursor behind the last character and scrolls down to it; null is
 * ignored.
 */
import type { TextInput } from "react-native";

export function focusAtEnd(field: TextInput | null): void {
  if (!field) return;
  field.focus();
  const element = field as unknown as HTMLTextAreaElement;
  element.setSelectionRange(element.value.length, element.value.length);
  element.scrollTop = element.scrollHeight;
}
