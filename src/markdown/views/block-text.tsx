import { createContext, useContext, type ComponentProps } from "react";
import { Text } from "react-native";

import { hasFormula, plainText, type Span } from "../document";

const SelectableContext = createContext(true);

/** Whether the text below can be selected. It can't while it arrives, nor while something is dragged over it. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  const isAllowed = useContext(SelectableContext);
  return <SelectableContext value={isAllowed && isSelectable}>{children}</SelectableContext>;
}

type BlockTextProps = ComponentProps<typeof Text> & { spans?: readonly Span[] };

/** The outermost text of a block. A screen reader passes over the drawings within it, so it is told them in words. */
export function BlockText({ spans, ...props }: BlockTextProps) {
  return (
    <Text
      selectable={useContext(SelectableContext)}
      aria-label={spans && hasFormula(spans) ? plainText(spans) : undefined}
      {...props}
    />
  );
}
