import type { Ref } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";

/** Shows what may be wider than the text. Reached and moved with the keyboard too. */
export function HorizontalScrollView(props: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  // The drawer can be pulled out from anywhere, but not from here: also at its start the swipe is for this.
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
