import { useEffect, useRef, useState, type ReactNode } from "react";
import { ScrollView } from "react-native";

import { GradientMask } from "@/platform/drawing/mask";

export type SlidingWindowProps = {
  children: ReactNode;
  /** The content is still growing, and the window keeps to its end. */
  follow: boolean;
  maxHeight?: number;
};

/** How much of the window an edge takes to fade, and how far content has to reach beyond it. */
const FADE = 0.1;
const TOLERANCE = 2;

/** A low window on growing content; a reader who scrolls it is left alone. An edge fades while more lies beyond it. */
export function SlidingWindow({ children, follow, maxHeight = 160 }: SlidingWindowProps) {
  const scroller = useRef<ScrollView>(null);
  const isPinned = useRef(true);
  const place = useRef({ offset: 0, height: Infinity, contentHeight: 0 });
  const [hasMoreAbove, setMoreAbove] = useState(false);
  const [hasMoreBelow, setMoreBelow] = useState(false);

  useEffect(() => {
    if (follow) isPinned.current = true;
  }, [follow]);

  function update(change: Partial<typeof place.current>) {
    Object.assign(place.current, change);
    const { offset, height, contentHeight } = place.current;
    const isKeptAtEnd = follow && isPinned.current;
    setMoreAbove(offset > TOLERANCE);
    setMoreBelow(!isKeptAtEnd && offset + height < contentHeight - TOLERANCE);
  }

  return (
    <GradientMask
      direction="vertical"
      stops={[
        { offset: 0, opacity: hasMoreAbove ? 0 : 1 },
        { offset: FADE, opacity: 1 },
        { offset: 1 - FADE, opacity: 1 },
        { offset: 1, opacity: hasMoreBelow ? 0 : 1 },
      ]}
    >
      <ScrollView
        ref={scroller}
        style={{ maxHeight }}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => update({ height: nativeEvent.layout.height })}
        onScroll={({ nativeEvent }) => update({ offset: nativeEvent.contentOffset.y })}
        onContentSizeChange={(_width, contentHeight) => {
          update({ contentHeight });
          if (follow && isPinned.current) scroller.current?.scrollToEnd({ animated: false });
        }}
        onScrollBeginDrag={() => {
          isPinned.current = false;
        }}
      >
        {children}
      </ScrollView>
    </GradientMask>
  );
}
