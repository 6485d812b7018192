import type { ComponentProps } from "react";
import { Text, View } from "react-native";

import type { Span } from "../document";

/** Decides with one style whether the texts within can be selected, so that none of them is rendered again. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  return <View className={isSelectable ? "contents" : "contents select-none"}>{children}</View>;
}

type BlockTextProps = ComponentProps<typeof Text> & {
  spans?: readonly Span[];
  columnName?: string;
  isMirrored?: boolean;
};

/**
 * The outermost text of a block. A browser reads the labels within it, and finds the direction of its lines by itself.
 */
export function BlockText({
  spans: _spans,
  columnName: _columnName,
  isMirrored: _isMirrored,
  ...props
}: BlockTextProps) {
  return <Text {...props} />;
}

/** In a browser a selection can span several texts. */
export const useSingleText = () => false;
