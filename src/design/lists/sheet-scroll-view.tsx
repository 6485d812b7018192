import type { ComponentPropsWithRef } from "react";
import { ScrollView } from "react-native";

import { cn } from "../text/cn";

/** In browsers a sheet that is not pulled up fully reaches below the window, by this much. */
const ABOVE_WINDOW_END = "web:mb-(--snap-point-height,0px)";

/** The scroll view of a sheet's content. */
export function SheetScrollView({ className, ...props }: ComponentPropsWithRef<typeof ScrollView>) {
  return (
    <ScrollView
      className={cn("flex-1 bg-background", ABOVE_WINDOW_END, className)}
      contentInsetAdjustmentBehavior="never"
      nestedScrollEnabled
      overScrollMode="never"
      {...props}
    />
  );
}
