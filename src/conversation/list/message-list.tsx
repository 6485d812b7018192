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
import { createScroller, currentOffset, endOffset, rowOffset } from "./scroller";

/** The rows by whose heights the list decides how many fill its first screen. */
const FIRST_ROWS = 8;

/** A tall new row takes the end out of sight for a moment, which must not show the scroll button. */
const AWAY_AFTER_MS = 100;

export type MessageListHandle = {
  scrollToEnd: (isAnimated: boolean) => void;
  /** If the list is at its end, keeps it there without an animation. */
  stayAtEnd: () => void;
  /** Keeps the list at its current offset while rows grow, even at its end, until the user scrolls there again. */
  stopFollowing: () => void;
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
  const [scroller] = useState(createScroller);
  const [listHeight, setListHeight] = useState(0);
  /** The scroll offset at which the held prompt is near the top. */
  const [heldOffset, setHeldOffset] = useState(0);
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

  /** The latest values, for scrolls that take many frames, in which the component may be rendered again. */
  const values = { heldRow, heldHeight, slack, lastRow: rows.length - 1, padding: topPadding + bottomPadding };
  const latest = useRef(values);
  useEffect(() => {
    latest.current = values;
  });
  const findEndOffset = () => endOffset(list.current, latest.current.slack);
  const findHeldOffset = () => rowOffset(list.current, latest.current.heldRow, latest.current.heldHeight);

  const isAtEnd = () => findEndOffset() - currentOffset(list.current) <= END_TOLERANCE;
  /** Below a held prompt with a short answer is empty space, so the last row can be in view before the end is. */
  const isLastRowInView = () => {
    const { lastRow, padding } = latest.current;
    const lastRowEnd = rowOffset(list.current, lastRow, 0) + padding - (list.current?.getState().scrollLength ?? 0);
    return lastRowEnd - currentOffset(list.current) <= END_TOLERANCE;
  };
  const frame = useRef(0);
  /** The list is still scrolling to the held prompt. */
  const isScrollingToHeldPrompt = useRef(false);
  /** Nothing else has scrolled the list since it went there, so the prompt keeps its place when the phone is turned. */
  const isHolding = useRef(false);
  const awayTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function updateAway() {
    if (isLastRowInView()) {
      clearTimeout(awayTimer.current);
      awayTimer.current = undefined;
      onAwayFromEnd(false);
      return;
    }
    if (awayTimer.current) return;
    awayTimer.current = setTimeout(() => {
      awayTimer.current = undefined;
      // While the list scrolls to the held prompt, its end is not visible yet.
      if (!isLastRowInView() && !isScrollingToHeldPrompt.current) onAwayFromEnd(true);
    }, AWAY_AFTER_MS);
  }

  /** Reads the offsets in the next frame, when the latest change is laid out. */
  function updateOffsets() {
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(() => {
      if (heldKey !== undefined) setHeldOffset(findHeldOffset());
      updateAway();
    });
  }

  const scrolledToKey = useRef<string>(undefined);
  const scrollToHeldPrompt = useEffectEvent(async () => {
    updateOffsets();
    // Don't scroll when an edit ends.
    if (heldKey === undefined || (heldKey === scrolledToKey.current && !isEditing)) return;
    scrolledToKey.current = heldKey;
    isHolding.current = true;
    isScrollingToHeldPrompt.current = true;
    await scroller.scrollTo(list.current, findHeldOffset, !isStill);
    isScrollingToHeldPrompt.current = false;
    updateOffsets();
  });
  useEffect(() => void scrollToHeldPrompt(), [heldKey, heldHeight, isEditing]);
  useEffect(() => scroller.stop, [scroller]);

  const readNewSize = useEffectEvent(updateOffsets);
  // The content may change its size without a scroll event.
  useEffect(() => readNewSize(), [heldOffset, bottomPadding, slack]);

  const scrollOutOfSlack = useEffectEvent(async () => {
    const offset = currentOffset(list.current);
    if (offset > findEndOffset())
      await scroller.scrollTo(list.current, () => Math.min(offset, findEndOffset()), !isStill);
  });
  useEffect(() => {
    // The user may have scrolled into the slack: scroll back before it is removed, or the list would jump.
    if (!needsSlack) void scrollOutOfSlack().then(() => setSlack(0));
  }, [needsSlack]);

  useImperativeHandle(ref, () => ({
    scrollToEnd: (isAnimated) => {
      isHolding.current = false;
      void scroller.scrollTo(list.current, findEndOffset, isAnimated);
    },
    stayAtEnd: () => {
      if (!needsSlack && isAtEnd()) void scroller.scrollTo(list.current, findEndOffset, false);
    },
    stopFollowing: () => {
      if (isFollowing && isAtEnd())
        void list.current?.scrollToOffset({ offset: currentOffset(list.current), animated: false });
    },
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
      maintainScrollAtEnd={isFollowing ? { animated: false } : false}
      maintainScrollAtEndThreshold={END_TOLERANCE / Math.max(END_TOLERANCE, listHeight)}
      // Otherwise browsers would take horizontal drags, which open the drawer.
      className="flex-1 web:touch-pan-y"
      contentContainerStyle={{
        // Otherwise a list with a short answer would be too short to scroll the held prompt to the top.
        minHeight: heldKey === undefined ? undefined : heldOffset + listHeight + slack,
        paddingTop: topPadding,
        paddingBottom: bottomPadding + slack,
      }}
      showsVerticalScrollIndicator={false}
      {...FOCUS_SCROLL}
      onLayout={({ nativeEvent }) => {
        const { height } = nativeEvent.layout;
        setListHeight(height);
        const isTurned = listHeight > 0 && height !== listHeight;
        if (isTurned && isHolding.current) void scroller.scrollTo(list.current, findHeldOffset, false);
        updateOffsets();
      }}
      onScroll={updateOffsets}
      onUserScroll={() => {
        scroller.stop();
        isHolding.current = false;
        onUserScroll();
      }}
      onItemSizeChanged={() => {
        onRowChange();
        updateOffsets();
      }}
      onReady={onRowChange}
    />
  );
}
