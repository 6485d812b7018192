import { useEffect, useRef, useState, type ReactNode } from "react";
import { ScrollView } from "react-native";

import { GradientMask } from "@/platform/drawing/mask";

export type SlidingWindowProps = {
  children: ReactNode;
  /** The content is still growing: keep its end in view. */
  follow: boolean;
  maxHeight?: number;
};

/** The share of the height over which an edge fades. */
const FADE = 0.1;
/** An edge fades if more than this many points lie beyond it: measured heights are not exact. */
const TOLERANCE = 2;

/**
 * A scroll view of limited height that follows growing content until the user scrolls it. An edge fades while there is
 * more content beyond it.
 */
export function SlidingWindow({ children, follow, maxHeight = 160 }: SlidingWindowProps) {
  const scroller = useRef<ScrollView>(null);
  const isPinned = useRef(true);
  const position = useRef({ offset: 0, height: Infinity, contentHeight: 0 });
  const [hasMoreAbove, setMoreAbove] = useState(false);
  const [hasMoreBelow, setMoreBelow] = useState(false);

  useEffect(() => {
    if (follow) isPinned.current = true;
  }, [follow]);

  function update(change: Partial<typeof position.current>) {
    Object.assign(position.current, change);
    const { offset, height, contentHeight } = position.current;
    const isAtEnd = follow && isPinned.current;
    setMoreAbove(offset > TOLERANCE);
    setMoreBelow(!isAtEnd && offset + height < contentHeight - TOLERANCE);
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
