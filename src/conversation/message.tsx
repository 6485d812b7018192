import type { ReactNode } from "react";
import { View } from "react-native";

export type MessageProps = {
  from: "user" | "assistant";
  /** Another row of the same message follows. */
  continues?: boolean;
  children: ReactNode;
};

/** Keeps an answer apart from what follows it. */
export function Message({ from, continues = false, children }: MessageProps) {
  return <View className={from === "assistant" && !continues ? "pb-6" : undefined}>{children}</View>;
}
