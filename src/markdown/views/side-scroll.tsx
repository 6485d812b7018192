import { ScrollView, type ScrollViewProps } from "react-native";

/** Shows what may be wider than the text. Reached and moved with the keyboard too. */
export const SideScroll = (props: ScrollViewProps) => (
  <ScrollView
    horizontal
    tabIndex={0}
    nestedScrollEnabled
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    {...props}
  />
);
