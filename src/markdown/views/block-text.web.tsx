import type { ComponentProps } from "react";
import { Text, View } from "react-native";

import type { Span } from "../document";

/** Whether the text below can be selected. One style decides it for all of them, so that none is drawn again. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  return <View className={isSelectable ? "contents" : "contents select-none"}>{children}</View>;
}

type BlockTextProps = ComponentProps<typeof Text> & {
  spans?: readonly Span[];
  columnName?: string;
  isMirrored?: boolean;
};

/** The outermost text of a block. Drawings within it tell their own names, and a browser finds where lines begin. */
export function BlockText({
  spans: _spans,
  columnName: _columnName,
  isMirrored: _isMirrored,
  ...props
}: BlockTextProps) {
  return <Text {...props} />;
}

/** A selection reaches over as many texts as it likes. */
export const useWholeText = () => false;
