import { useEffect, useRef, useState, type ReactNode } from "react";
import { ScrollView } from "react-native";

import { GradientMask, type MaskStop } from "@/platform/mask";

export type SlidingWindowProps = {
  children: ReactNode;
  /** The content is still growing, and the window keeps to its end. */
  follow: boolean;
  maxHeight?: number;
};

const CLEAR: MaskStop[] = [
  { offset: 0, opacity: 1 },
  { offset: 1, opacity: 1 },
];
const FADED: MaskStop[] = [
  { offset: 0, opacity: 0 },
  { offset: 0.1, opacity: 1 },
  { offset: 0.9, opacity: 1 },
  { offset: 1, opacity: 0 },
];

/** A low window on growing content; a reader who scrolls it is left alone. */
export function SlidingWindow({ children, follow, maxHeight = 160 }: SlidingWindowProps) {
  const scroller = useRef<ScrollView>(null);
  const isPinned = useRef(true);
  const [hasOverflowed, setHasOverflowed] = useState(false);

  useEffect(() => {
    if (follow) isPinned.current = true;
  }, [follow]);

  function keepUp(_width: number, height: number) {
    if (height > maxHeight) setHasOverflowed(true);
    if (follow && isPinned.current) scroller.current?.scrollToEnd({ animated: false });
  }

  return (
    <GradientMask direction="vertical" stops={hasOverflowed ? FADED : CLEAR}>
      <ScrollView
        ref={scroller}
        style={{ maxHeight }}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        onContentSizeChange={keepUp}
        onScrollBeginDrag={() => {
          isPinned.current = false;
        }}
      >
        {children}
      </ScrollView>
    </GradientMask>
  );
}
