import { copyText } from "@/platform/links/clipboard";

import { hapticSelect } from "./haptics";

/** Copies an answer or a prompt, with haptic feedback. */
export function copyMessage(text: string): void {
  copyText(text);
  hapticSelect();
}
