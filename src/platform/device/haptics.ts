import { AndroidHaptics, performAndroidHapticsAsync } from "expo-haptics";

/** Android's haptic feedback constants that the app plays. */
export type HapticConstant = "Clock_Tick" | "Confirm" | "Context_Click" | "Long_Press" | "Reject" | "Virtual_Key";

/** Rejects on a device that can't play it. */
export function playHaptic(constant: HapticConstant): Promise<void> {
  return performAndroidHapticsAsync(AndroidHaptics[constant]);
}
