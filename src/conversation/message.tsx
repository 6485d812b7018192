import type { ReactNode } from "react";
import { View } from "react-native";

export type MessageProps = {
  /** Another row of the same answer follows. */
  continues: boolean;
  children: ReactNode;
};

/** Adds space after the last row of an answer. */
export function Message({ continues, children }: MessageProps) {
  return <View className={continues ? undefined : "pb-6"}>{children}</View>;
}
