import { createContext, useContext, type ComponentProps } from "react";
import { Text } from "react-native";

const SelectableContext = createContext(true);

/** Whether the text below can be selected. It can't while it arrives, nor while something is dragged over it. */
export function SelectableText({ isSelectable, children }: { isSelectable: boolean; children: React.ReactNode }) {
  const isAllowed = useContext(SelectableContext);
  return <SelectableContext value={isAllowed && isSelectable}>{children}</SelectableContext>;
}

/** The outermost text of a block. */
export function BlockText(props: ComponentProps<typeof Text>) {
  return <Text selectable={useContext(SelectableContext)} {...props} />;
}
