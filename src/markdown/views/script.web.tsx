/*
 * Moves the text with alignment classes, so the context's measures aren't needed here.
 */
import { Text } from "react-native";

import type { ScriptProps } from "./script";

export function Script({ isRaised, children }: ScriptProps) {
  return <Text className={isRaised ? "align-super text-caption" : "align-sub text-caption"}>{children}</Text>;
}
