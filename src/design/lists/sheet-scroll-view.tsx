import type { ComponentPropsWithRef } from "react";
import { ScrollView } from "react-native";

import { cn } from "../text/cn";

/** The scroll view of a sheet's content. */
export function SheetScrollView({ className, ...props }: ComponentPropsWithRef<typeof ScrollView>) {
  return (
    <ScrollView
      className={cn("flex-1 bg-background", className)}
      contentInsetAdjustmentBehavior="never"
      nestedScrollEnabled
      overScrollMode="never"
      {...props}
    />
  );
}
