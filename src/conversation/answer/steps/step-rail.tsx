import type { ReactNode } from "react";
import { View } from "react-native";

/** What a step holds, beside the line that ties it to its title. */
export function StepRail({ children }: { children: ReactNode }) {
  return (
    <View className="flex-row pl-1.5">
      <View className="w-px bg-border" />
      <View className="flex-1 gap-1.5 py-1 pl-[11px]">{children}</View>
    </View>
  );
}
