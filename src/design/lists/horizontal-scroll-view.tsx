import type { Ref } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";

/** For content that may be wider than the screen, such as a table. It can be focused and scrolled with the keyboard. */
export function HorizontalScrollView(props: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  // Otherwise a swipe to the right would open the drawer when the content is scrolled to its start.
  const scroll = Gesture.Native().disallowInterruption(true);
  return (
    <GestureDetector gesture={scroll} touchAction="auto" userSelect="auto">
      <ScrollView
        horizontal
        tabIndex={0}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        {...props}
      />
    </GestureDetector>
  );
}
