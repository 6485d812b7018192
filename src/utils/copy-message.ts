import { copyText } from "@/platform/links/clipboard";

import { hapticSelect } from "./haptics";

/** Copies what the assistant or the user wrote, and lets the finger feel it. */
export function copyMessage(text: string): void {
  copyText(text);
  hapticSelect();
}
