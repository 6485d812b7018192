import { LegendList, type LegendListRef } from "@legendapp/list/react-native";
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState, type ReactNode, type Ref } from "react";
import { View } from "react-native";

import type { MessagePart } from "@/chat/parts/message-part";
import { isAnswering as isGrowing, type ThreadMessage } from "@/chat/tree/message-tree";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { FOCUS_SCROLL } from "@/platform/interaction/focus-scroll";

import { estimateRowSize } from "../rows/estimate-row-size";
import type { ThreadRow } from "../rows/thread-rows";
import { DRAW_DISTANCE, END_TOLERANCE, SIDE_PADDING, TURN_SLACK } from "./geometry";

/** The rows by whose heights the list decides how many fill its first screen. */
const FIRST_ROWS = 8;

/** An animated scroll is over by then. If the list doesn't say so, nothing waits for it any longer. */
const LONGEST_SCROLL_MS = 2000;

const settled = (scroll: Promise<void> | undefined) =>
  Promise.race([scroll, new Promise((resolve) => setTimeout(resolve, LONGEST_SCROLL_MS))]);

/** In browsers the list may still shift a little for this long, because it corrects its offset for changed rows. */
const SHIFTING_MS = 350;
/** A greater shift is no correction of the list's: something else has scrolled it, such as a screen reader. */
const GREATEST_SHIFT = 40;

const nextFrame = () => new Promise<unknown>((resolve) => requestAnimationFrame(resolve));

/** Where the list goes by itself. */
type Course = {
  kind:
    /** Nowhere: it follows its end, or stays where it is. */
    | "none"
    /** To the held prompt, once that is laid out: it was just sent, or the phone was turned. */
    | "waiting"
    /** To the held prompt. On the way the list's end may be out of sight. */
    | "to prompt"
    /** It is at the held prompt, and returns there when the phone is turned. */
    | "at prompt"
    | "to end";
  isAnimated: boolean;
  heldKey?: string;
  isEditing: boolean;
  /** The scroll offset at which the held prompt is near the top. */
  heldOffset: number;
};

export type MessageListHandle = {
  scrollToEnd: (isAnimated: boolean) => void;
  /** Keeps the list for half a second at its current offset while rows grow, even at its end. */
  stay: () => void;
};

export type MessageListProps = {
  ref: Ref<MessageListHandle>;
  rows: ThreadRow[];
  /** The parts of a message, as far as they have arrived. */
  partsOf: (message: ThreadMessage) => readonly MessagePart[];
  renderMessage: (row: ThreadRow) => ReactNode;
  topPadding: number;
  bottomPadding: number;
  /** The row of the prompt that is held near the top while its answer grows. */
  heldRow?: number;
  /** Of a higher prompt only the end stays visible, at this height. By default the whole prompt. */
  heldHeight?: number;
  /** The held prompt is being edited. */
  isEditing: boolean;
  /** An answer is being generated. */
  isAnswering: boolean;
  /** If the list is at its end, it stays there while its rows grow. */
  isFollowing: boolean;
  /** A row has changed its height. */
  onRowChange: () => void;
  /** Whether the list is scrolled away from its end. */
  onAwayFromEnd: (isAway: boolean) => void;
  /** The user has scrolled by hand. */
  onUserScroll: () => void;
};

export function MessageList({
  ref,
  rows,
  partsOf,
  renderMessage,
  topPadding,
  bottomPadding,
  heldRow,
  heldHeight,
  isEditing,
  isAnswering,
  isFollowing,
  onRowChange,
  onAwayFromEnd,
  onUserScroll,
}: MessageListProps) {
  const list = useRef<LegendListRef>(null);
  const isStill = useReducedMotion();
  const [listHeight, setListHeight] = useState(0);
  const heldKey = heldRow === undefined ? undefined : rows[heldRow]?.key;
  /** A saved chat opens at its end, a new one at its first prompt. */
  const [opensAtEnd] = useState(heldKey === undefined);
  /** The height of a row until one of its class is measured. */
  const [firstEstimate] = useState(() => {
    const heights = rows.slice(-FIRST_ROWS).map((row) => estimateRowSize(row, partsOf(row.message)));
    return heights.reduce((sum, height) => sum + height, 0) / heights.length;
  });
  const needsSlack = heldKey !== undefined && isAnswering && !isFollowing;
  /** The height of the empty space below an answer while it grows, into which the user can scroll. */
  const [slack, setSlack] = useState(0);
  if (needsSlack && slack === 0) setSlack(TURN_SLACK);
  const [course, setCourse] = useState<Course>({ kind: "none", isAnimated: false, isEditing: false, heldOffset: 0 });
  if (course.heldKey !== heldKey || course.isEditing !== isEditing) {
    const isEditEnd = course.heldKey === heldKey && !isEditing;
    const kind = heldKey === undefined || isEditEnd ? "none" : "waiting";
    setCourse({ ...course, kind, isAnimated: !isStill, heldKey, isEditing });
  }
  const isMoving = course.kind !== "none" && course.kind !== "at prompt";

  const frame = useRef(0);
  /** Reads in the next frame, when the latest change is laid out, where the held prompt and the list's end are. */
  function readLayout() {
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(() => {
      if (!list.current) return;
      const { positionAtIndex, sizeAtIndex, scrollLength, scroll, isFollowingEnd } = list.current.getState();
      const endOf = (row: number) => (positionAtIndex(row) ?? 0) + (sizeAtIndex(row) ?? 0);
      if (heldRow !== undefined) {
        const height = sizeAtIndex(heldRow) ?? 0;
        const heldOffset = endOf(heldRow) - Math.min(height, heldHeight ?? height);
        setCourse((now) => {
          const kind = now.kind === "waiting" ? "to prompt" : now.kind;
          const isKnown = kind === now.kind && heldOffset === now.heldOffset;
          return now.heldKey !== heldKey || isKnown ? now : { ...now, kind, heldOffset };
        });
      }
      // Below a held prompt with a short answer is empty space, so the last row can be in view before the end is.
      const distance = endOf(rows.length - 1) + topPadding + bottomPadding - scrollLength - scroll;
      // A tall new row takes the end out of sight until the list has followed.
      onAwayFromEnd(distance > END_TOLERANCE && !isMoving && !(isFollowing && isFollowingEnd));
    });
  }
  const onNewLayout = useEffectEvent(readLayout);
  // The layout may change without a scroll event.
  useEffect(() => onNewLayout(), [course, heldHeight, bottomPadding, listHeight]);

  const endOffset = () => {
    const { contentLength, scrollLength } = list.current!.getState();
    return Math.max(0, contentLength - scrollLength - slack);
  };
  /** Of a long way only the last screen is animated. */
  async function scrollTo(offset: number, isAnimated: boolean) {
    const { scroll, scrollLength } = list.current!.getState();
    const way = offset - scroll;
    if (isAnimated && Math.abs(way) > 1.5 * scrollLength)
      await settled(list.current!.scrollToOffset({ offset: offset - Math.sign(way) * scrollLength, animated: false }));
    await settled(list.current?.scrollToOffset({ offset, animated: isAnimated }));
  }
  const takeCourse = useEffectEvent(async (isCurrent: () => boolean) => {
    if (course.kind === "to prompt") {
      await scrollTo(course.heldOffset, course.isAnimated);
      const latest = performance.now() + SHIFTING_MS;
      while (isCurrent() && list.current && performance.now() < latest) {
        const shift = Math.abs(list.current.getState().scroll - course.heldOffset);
        if (shift >= 0.5 && shift < GREATEST_SHIFT) await scrollTo(course.heldOffset, false);
        await nextFrame();
      }
      return;
    }
    await scrollTo(endOffset(), course.isAnimated);
    // The end may have moved on meanwhile. From now on the list follows it.
    const latest = performance.now() + LONGEST_SCROLL_MS;
    while (isFollowing && isCurrent() && performance.now() < latest) {
      await settled(list.current?.scrollToEnd({ animated: false }));
      await nextFrame();
      if (list.current && list.current.getState().distanceFromEnd <= END_TOLERANCE) return;
    }
  });
  useEffect(() => {
    if (course.kind !== "to prompt" && course.kind !== "to end") return;
    let isCurrent = true;
    void takeCourse(() => isCurrent).then(() => {
      if (isCurrent) setCourse({ ...course, kind: course.kind === "to end" ? "none" : "at prompt" });
    });
    return () => void (isCurrent = false);
  }, [course, listHeight]);

  const scrollOutOfSlack = useEffectEvent(async () => {
    // An animated scroll may end a fraction of a point away.
    if (list.current!.getState().scroll > endOffset() + 1) await scrollTo(endOffset(), !isStill);
  });
  useEffect(() => {
    // The user may have scrolled into the slack: scroll back before it is removed, or the list would jump.
    if (!needsSlack) void scrollOutOfSlack().then(() => setSlack(0));
  }, [needsSlack]);

  useImperativeHandle(ref, () => ({
    scrollToEnd: (isAnimated) => setCourse((now) => ({ ...now, kind: "to end", isAnimated })),
    stay: () => list.current?.cancelScroll(),
  }));

  /** The list estimates a row's height by the measured rows of its class, so a class has rows of similar height. */
  function sizeClassOf(row: ThreadRow): string {
    if (isGrowing(row.message) && row.index === row.rowCount - 1) return "growing";
    const estimate = estimateRowSize(row, partsOf(row.message));
    return `${row.message.role} ${Math.round(Math.log2(Math.max(1, estimate)) * 2)}`;
  }

  return (
    <LegendList
      ref={list}
      data={rows}
      keyExtractor={(row) => row.key}
      // The rows have the padding, not the list, which clips at its edges: so tables can scroll to the screen's edge.
      renderItem={({ item }) => <View style={{ paddingHorizontal: SIDE_PADDING }}>{renderMessage(item)}</View>}
      recycleItems={false}
      getItemType={sizeClassOf}
      estimatedItemSize={firstEstimate}
      drawDistance={DRAW_DISTANCE}
      initialScrollAtEnd={opensAtEnd}
      maintainVisibleContentPosition
      // At its end the list always makes room for a composer that grows. It must not go into the slack.
      maintainScrollAtEnd={slack === 0 && (isFollowing || { on: { footerLayout: true } })}
      maintainScrollAtEndThreshold={END_TOLERANCE / Math.max(END_TOLERANCE, listHeight)}
      // Otherwise browsers would take horizontal drags, which open the drawer.
      className="flex-1 web:touch-pan-y"
      contentContainerStyle={{
        // Otherwise a list with a short answer would be too short to scroll the held prompt to the top.
        minHeight: heldKey === undefined ? undefined : course.heldOffset + listHeight + slack,
        paddingTop: topPadding,
        paddingBottom: slack,
      }}
      ListFooterComponent={<View style={{ height: bottomPadding }} />}
      showsVerticalScrollIndicator={false}
      {...FOCUS_SCROLL}
      onLayout={({ nativeEvent }) => {
        setListHeight(nativeEvent.layout.height);
        if (course.kind === "at prompt") setCourse({ ...course, kind: "waiting", isAnimated: false });
      }}
      onScroll={readLayout}
      onUserScroll={() => {
        setCourse((now) => ({ ...now, kind: "none" }));
        onUserScroll();
      }}
      onItemSizeChanged={() => {
        onRowChange();
        readLayout();
      }}
      onReady={onRowChange}
    />
  );
}
