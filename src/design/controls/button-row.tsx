import { Children, type ReactNode } from "react";
import { View } from "react-native";

import { cn } from "../text/cn";

/** Two buttons side by side, about equally wide. Where their labels don't fit, each has a line of its own. */
export function ButtonRow({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <View className={cn("flex-row flex-wrap gap-3", className)}>
      {Children.map(children, (button) => (
        <View className="max-w-full min-w-[47%] grow">{button}</View>
      ))}
    </View>
  );
}
