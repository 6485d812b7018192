import { Children, type ReactNode } from "react";
import { View } from "react-native";

import { cn } from "../text/cn";

/** Two equally wide buttons side by side. Where their labels don't fit, each has a line of its own. */
export function ButtonRow({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <View className={cn("-mx-1.5 flex-row flex-wrap gap-y-3", className)}>
      {Children.map(children, (button) => (
        <View className="max-w-full min-w-1/2 grow px-1.5">{button}</View>
      ))}
    </View>
  );
}
