import { LegendList, type LegendListRef } from "@legendapp/list/react-native";
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState, type ReactNode, type Ref } from "react";
import { View } from "react-native";

import type { MessagePart } from "@/chat/parts/message-part";
import { isAnswering as isUnderWay, type ThreadMessage } from "@/chat/tree/message-tree";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { FOCUS_SCROLL } from "@/platform/interaction/focus-scroll";

import { estimateRowSize } from "../rows/estimate-row-size";
import type { ThreadRow } from "../rows/thread-rows";
import { DRAW_DISTANCE, END_TOLERANCE, SIDE_PADDING, TURN_SLACK } from "./geometry";
import { createGlide, currentPlace, endPlace, rowPlace } from "./glide";

/** For a kind of row of which none has been measured. Too much of it would leave the list without places for rows. */
const FIRST_ESTIMATE = 120;

export type MessageListHandle = {
  scrollToEnd: (isAnimated: boolean) => void;
  /** The same without motion, for a reader who is at the end already. */
  keepToEnd: () => void;
  /** The list stays where it is, at its end too, until the reader scrolls there again. */
  letGoOfEnd: () => void;
};

export type MessageListProps = {
  ref: Ref<MessageListHandle>;
  rows: ThreadRow[];
  /** What is known so far of a message's parts. */
  partsOf: (message: ThreadMessage) => readonly MessagePart[];
  renderMessage: (row: ThreadRow) => ReactNode;
  topPadding: number;
  bottomPadding: number;
  /** The row of the prompt that is held near the top while its answer grows. */
  heldRow?: number;
  /** So much of a tall prompt stays in sight when it is held; else all of it. */
  heldHeight?: number;
  /** The held prompt is being edited. */
  isEditing: boolean;
  /** An answer is under way. */
  isAnswering: boolean;
  /** The list keeps to its end while its rows grow, unless the reader has left it. */
  isFollowing: boolean;
  onRowChange: () => void;
  onAwayFromEnd: (isAway: boolean) => void;
  /** The reader has taken the list into their own hands. */
  onReaderScroll: () => void;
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
  onReaderScroll,
}: MessageListProps) {
  const list = useRef<LegendListRef>(null);
  const isStill = useReducedMotion();
  const [glide] = useState(createGlide);
  const [listHeight, setListHeight] = useState(0);
  /** Where the list has scrolled to when the held prompt stands near the top. */
  const [holdPlace, setHoldPlace] = useState(0);
  const heldKey = heldRow === undefined ? undefined : rows[heldRow]?.key;
  /** A stored chat does; a new one begins with its first prompt. */
  const [opensAtEnd] = useState(heldKey === undefined);
  const needsSlack = heldKey !== undefined && isAnswering && !isFollowing;
  const [slack, setSlack] = useState(0);
  if (needsSlack && slack === 0) setSlack(TURN_SLACK);

  /** For what moves the list over many frames, in which it may be drawn anew. */
  const drawn = useRef({ heldRow, heldHeight, slack });
  useEffect(() => {
    drawn.current = { heldRow, heldHeight, slack };
  });
  const findEnd = () => endPlace(list.current, drawn.current.slack);
  const findHold = () => rowPlace(list.current, drawn.current.heldRow, drawn.current.heldHeight);

  const isAtEnd = () => findEnd() - currentPlace(list.current) <= END_TOLERANCE;
  const measuring = useRef(0);
  /** The list is still on its way to the turn that it is to hold. */
  const isArriving = useRef(false);

  /** In the next frame, when what has changed is laid out. */
  function measure() {
    cancelAnimationFrame(measuring.current);
    measuring.current = requestAnimationFrame(() => {
      if (heldKey !== undefined) setHoldPlace(findHold());
      const isAway = !isAtEnd();
      // What lies ahead until then was not left behind by the reader.
      if (!isAway || !isArriving.current) onAwayFromEnd(isAway);
    });
  }

  const shownKey = useRef<string>(undefined);
  const showHeldTurn = useEffectEvent(async () => {
    measure();
    // An edit that ends leaves everything in its place.
    if (heldKey === undefined || (heldKey === shownKey.current && !isEditing)) return;
    shownKey.current = heldKey;
    isArriving.current = true;
    await glide.to(list.current, findHold, !isStill);
    isArriving.current = false;
    measure();
  });
  useEffect(() => void showHeldTurn(), [heldKey, heldHeight, isEditing]);
  useEffect(() => glide.stop, [glide]);

  const leaveSlack = useEffectEvent(async () => {
    const place = currentPlace(list.current);
    if (place > findEnd()) await glide.to(list.current, () => Math.min(place, findEnd()), !isStill);
  });
  useEffect(() => {
    // A reader who has scrolled there is brought back before it goes.
    if (!needsSlack) void leaveSlack().then(() => setSlack(0));
  }, [needsSlack]);

  useImperativeHandle(ref, () => ({
    scrollToEnd: (isAnimated) => void glide.to(list.current, findEnd, isAnimated),
    keepToEnd: () => {
      if (!needsSlack && isAtEnd()) void glide.to(list.current, findEnd, false);
    },
    letGoOfEnd: () => {
      if (isFollowing && isAtEnd())
        void list.current?.scrollToOffset({ offset: currentPlace(list.current), animated: false });
    },
  }));

  /** Rows that are expected to be about equally high share what the list learns about their heights. */
  function sizeClassOf(row: ThreadRow): string {
    if (isUnderWay(row.message) && row.index === row.rowCount - 1) return "growing";
    const estimate = estimateRowSize(row, partsOf(row.message));
    return `${row.message.role} ${Math.round(Math.log2(Math.max(1, estimate)) * 2)}`;
  }

  return (
    <LegendList
      ref={list}
      data={rows}
      keyExtractor={(row) => row.key}
      // The list cuts a row at its edges, so these are the screen's: what scrolls sideways reaches them.
      renderItem={({ item }) => <View style={{ paddingHorizontal: SIDE_PADDING }}>{renderMessage(item)}</View>}
      recycleItems={false}
      getItemType={sizeClassOf}
      estimatedItemSize={FIRST_ESTIMATE}
      drawDistance={DRAW_DISTANCE}
      initialScrollAtEnd={opensAtEnd}
      maintainVisibleContentPosition
      maintainScrollAtEnd={isFollowing ? { animated: false } : false}
      maintainScrollAtEndThreshold={END_TOLERANCE / Math.max(END_TOLERANCE, listHeight)}
      // A browser would take a sideways drag, which belongs to the drawer.
      className="flex-1 web:touch-pan-y"
      contentContainerStyle={{
        // However short a held turn is, or becomes, there is a screen for it to scroll to.
        minHeight: heldKey === undefined ? undefined : holdPlace + listHeight + slack,
        paddingTop: topPadding,
        paddingBottom: bottomPadding + slack,
      }}
      showsVerticalScrollIndicator={false}
      {...FOCUS_SCROLL}
      onLayout={({ nativeEvent }) => setListHeight(nativeEvent.layout.height)}
      onScroll={measure}
      onUserScroll={() => {
        glide.stop();
        onReaderScroll();
      }}
      onItemSizeChanged={() => {
        onRowChange();
        measure();
      }}
      onReady={onRowChange}
    />
  );
}
