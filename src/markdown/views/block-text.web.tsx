import type { ComponentProps } from "react";
import { Text, View } from "react-native";

/** Whether the text below can be selected. One style decides it for all of them, so that none is drawn again. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  return <View className={isSelectable ? "contents" : "contents select-none"}>{children}</View>;
}

/** The outermost text of a block. */
export function BlockText(props: ComponentProps<typeof Text>) {
  return <Text {...props} />;
}
