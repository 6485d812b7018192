import { createContext, useContext, useState, type ComponentProps } from "react";
import { Text, type TextStyle } from "react-native";

import { spokenText } from "../citations";
import { startsRightToLeft, type Span } from "../document";
import { useMarkdownContext } from "./markdown-context";

const RIGHT_TO_LEFT: TextStyle = { direction: "rtl" };

const SelectableContext = createContext(true);

/** Decides whether the texts within can be selected. An outer `false` wins over an inner `true`. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  const isAllowed = useContext(SelectableContext);
  return <SelectableContext value={isAllowed && isSelectable}>{children}</SelectableContext>;
}

type BlockTextProps = ComponentProps<typeof Text> & {
  /** For a table's cell. */
  columnName?: string;
  spans?: readonly Span[];
  /** Aligns the lines to the right. Android would align Arabic and Hebrew to the left. */
  isMirrored?: boolean;
};

/** The outermost text of a block, with a label for screen readers where its characters alone aren't enough. */
export function BlockText({
  spans = [],
  columnName,
  isMirrored = startsRightToLeft(spans),
  style,
  ...props
}: BlockTextProps) {
  const { citations } = useMarkdownContext();
  return (
    <Text
      selectable={useContext(SelectableContext)}
      aria-label={spokenText(spans, { citations, columnName })}
      style={isMirrored ? [style, RIGHT_TO_LEFT] : style}
      {...props}
    />
  );
}

/**
 * Whether a long block has to be one text view instead of several. On Android a selection can't leave its view, so this
 * is true once the text can be selected, and stays so.
 */
export function useSingleText(): boolean {
  const isSelectable = useContext(SelectableContext);
  const [isSingle, setSingle] = useState(isSelectable);
  if (isSelectable && !isSingle) setSingle(true);
  return isSingle;
}
