import { useEffect, useEffectEvent, useState, type ReactNode } from "react";
import { ScrollView, View } from "react-native";

import { cn } from "@/design/text/cn";

type PageFrameProps = {
  /** Shown in the middle of the page. */
  children: ReactNode;
  /** Shown at the bottom. */
  actions: ReactNode;
  /** Sets the background colour. */
  className: string;
  /** Called when the position of `children` is final. */
  onPlaced?: () => void;
};

/** A page that scrolls if the window is too low for it. */
export function PageFrame({ children, actions, className, onPlaced }: PageFrameProps) {
  const [actionsHeight, setActionsHeight] = useState(0);
  const reportPlaced = useEffectEvent(() => onPlaced?.());
  useEffect(() => {
    if (actionsHeight > 0) reportPlaced();
  }, [actionsHeight]);
  return (
    <View className={cn("flex-1 pt-safe px-safe pb-safe", className)}>
      <ScrollView contentContainerClassName="grow px-6 pb-4">
        <View className="flex-1" />
        <View className="w-full max-w-110 items-center gap-3 self-center py-4">{children}</View>
        <View className="flex-1 justify-end" style={{ minHeight: actionsHeight }}>
          <View
            className="w-full max-w-110 gap-3 self-center"
            onLayout={({ nativeEvent }) => setActionsHeight(nativeEvent.layout.height)}
          >
            {actions}
          </View>
        </View>
      </ScrollView>
    </View>
  );
}
