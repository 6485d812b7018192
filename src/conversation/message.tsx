import type { ReactNode } from "react";
import { View } from "react-native";

export type MessageProps = {
  /** Another row of the same answer follows. */
  continues: boolean;
  children: ReactNode;
};

/** Keeps an answer apart from what follows it. */
export function Message({ continues, children }: MessageProps) {
  return <View className={continues ? undefined : "pb-6"}>{children}</View>;
}
