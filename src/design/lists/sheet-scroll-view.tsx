import { ScrollView, type ScrollViewProps } from "react-native";

import { labelSheet } from "@/platform/interaction/accessibility-props";

import { cn } from "../text/cn";

/** In browsers a sheet that is not pulled up fully reaches below the window, by this much. */
const ABOVE_WINDOW_END = "web:mb-(--snap-point-height,0px)";

type SheetScrollViewProps = ScrollViewProps & { /** What a screen reader calls the sheet. */ label: string };

/** The scroll view of the content of a route that opens as a sheet. */
export function SheetScrollView({ label, className, ...props }: SheetScrollViewProps) {
  return (
    <ScrollView
      ref={(view) => labelSheet(view, label)}
      className={cn("flex-1 bg-card", ABOVE_WINDOW_END, className)}
      contentInsetAdjustmentBehavior="never"
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      overScrollMode="never"
      {...props}
    />
  );
}
