import { createContext, useContext, useState, type ComponentProps } from "react";
import { Text, type TextStyle } from "react-native";

import { spokenText } from "../citations";
import { startsAtRight, type Span } from "../document";
import { useMarkdownContext } from "./markdown-context";

const RIGHT_TO_LEFT: TextStyle = { direction: "rtl" };

const SelectableContext = createContext(true);

/** Whether the text below can be selected. It can't while it arrives, nor while something is dragged over it. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  const isAllowed = useContext(SelectableContext);
  return <SelectableContext value={isAllowed && isSelectable}>{children}</SelectableContext>;
}

type BlockTextProps = ComponentProps<typeof Text> & {
  /** For a table's cell. */
  columnName?: string;
  spans?: readonly Span[];
  /** Its lines begin at the right. Android would set Arabic and Hebrew flush left. */
  isMirrored?: boolean;
};

/** The outermost text of a block. A screen reader knows only its letters, so it is told the rest. */
export function BlockText({
  spans = [],
  columnName,
  isMirrored = startsAtRight(spans),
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
 * Whether what belongs together has to be one text: a selection ends with the text that it begins in. It is so from the
 * moment when the text can be selected.
 */
export function useWholeText(): boolean {
  const isSelectable = useContext(SelectableContext);
  const [isWhole, setWhole] = useState(isSelectable);
  if (isSelectable && !isWhole) setWhole(true);
  return isWhole;
}
