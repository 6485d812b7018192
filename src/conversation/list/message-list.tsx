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

/**
 * When the list has arrived, its rows may still be measured for this long, which moves the place that it went to. In
 * browsers it also shifts a little by itself then.
 */
const SETTLING_MS = 350;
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
    | "to end"
    /** Out of the slack, or to the last row if that has just grown out of sight. */
    | "to last row";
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
  /** The room for the composer. */
  bottomPadding: number;
  /** The room for the keyboard, or for the system's bar while that is closed. */
  keyboardInset: number;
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
  /** Whether the list is scrolled away from its end, as `onAwayFromEnd` has told last. */
  isAway: boolean;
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
  keyboardInset,
  heldRow,
  heldHeight,
  isEditing,
  isAnswering,
  isFollowing,
  onRowChange,
  isAway,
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
  /** For the keyboard, and while an answer grows, for the user to scroll into. */
  const neededRoom = keyboardInset + (heldKey !== undefined && isAnswering && !isFollowing ? TURN_SLACK : 0);
  /** Room that isn't needed any longer stays until the user is out of it, or the list would jump. */
  const [room, setRoom] = useState({ height: neededRoom, needed: neededRoom });
  /** The height of the empty space below the list's end, into which the user can scroll. */
  const slack = room.height - keyboardInset;
  const [course, setCourse] = useState<Course>({ kind: "none", isAnimated: false, isEditing: false, heldOffset: 0 });
  /** The way out of the slack. A list that follows an answer goes on doing so there. */
  const wayOut: Course = {
    ...course,
    kind: isAnswering && isFollowing ? "to end" : "to last row",
    isAnimated: !isStill,
  };
  if (course.heldKey !== heldKey || course.isEditing !== isEditing) {
    const isEditEnd = course.heldKey === heldKey && !isEditing;
    const kind = heldKey === undefined || isEditEnd ? "none" : "waiting";
    setCourse({ ...course, kind, isAnimated: !isStill, heldKey, isEditing });
  } else if (room.needed !== neededRoom) {
    setRoom({ height: Math.max(room.height, neededRoom), needed: neededRoom });
    if (room.height > neededRoom && course.kind === "none" && !isAway) setCourse(wayOut);
  }
  const isMoving = course.kind !== "none" && course.kind !== "at prompt";
  const staysAtEnd = isFollowing || (!isAnswering && !["waiting", "to prompt", "at prompt"].includes(course.kind));

  /** The scroll offsets of now, of the last row's end, and of the list's end, which is further if the answer is short. */
  function readEnds() {
    const { positionAtIndex, sizeAtIndex, contentLength, scrollLength, scroll } = list.current!.getState();
    const last = rows.length - 1;
    const height = topPadding + (positionAtIndex(last) ?? 0) + (sizeAtIndex(last) ?? 0) + bottomPadding + keyboardInset;
    return { scroll, lastRow: height - scrollLength, end: Math.max(0, contentLength - scrollLength - slack) };
  }

  const frame = useRef(0);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Reads in the next frame, when the latest change is laid out, where the held prompt and the list's end are. */
  function readLayout() {
    cancelAnimationFrame(frame.current);
    clearTimeout(rest.current);
    frame.current = requestAnimationFrame(() => {
      if (!list.current) return;
      const { positionAtIndex, sizeAtIndex, isFollowingEnd } = list.current.getState();
      const { scroll, lastRow, end } = readEnds();
      const [heldTop, heldSize] =
        heldRow === undefined ? [0, 0] : [positionAtIndex(heldRow) ?? 0, sizeAtIndex(heldRow) ?? 0];
      const heldOffset = heldTop + Math.max(0, heldSize - (heldHeight ?? heldSize));
      setCourse((now) => {
        // What is above the prompt may still be measured after the list has arrived there.
        const hasMoved = now.kind === "at prompt" && Math.abs(heldOffset - now.heldOffset) >= 1;
        const kind = now.kind === "waiting" || hasMoved ? "to prompt" : now.kind;
        const isKnown = kind === now.kind && heldOffset === now.heldOffset;
        return now.heldKey !== heldKey || isKnown ? now : { ...now, kind, heldOffset };
      });
      if (room.height > room.needed) {
        // An animated scroll may end a fraction of a point away.
        if (scroll <= end + 1) setRoom((now) => (now === room ? { ...room, height: room.needed } : now));
        // A user who was still scrolling has stopped the way out of the slack.
        else if (!isMoving)
          rest.current = setTimeout(() => setCourse((now) => (now === course ? wayOut : now)), SETTLING_MS);
      }
      // Otherwise it would leap to its end when an answer is over that it hasn't followed.
      if (isFollowingEnd && isAnswering && !isFollowing) list.current.cancelScroll();
      // A held prompt may move a little when the keyboard closes. What leads to the end doesn't vanish for that.
      const isKept = isAway && course.kind === "to prompt";
      // A tall new row takes the end out of sight until the list has followed.
      onAwayFromEnd(lastRow - scroll > END_TOLERANCE && (!isMoving || isKept) && !(staysAtEnd && isFollowingEnd));
    });
  }
  const onNewLayout = useEffectEvent(readLayout);
  // The layout may change without a scroll event.
  useEffect(() => onNewLayout(), [course, room, heldHeight, bottomPadding, listHeight]);

  /** Of a long way only the last screen is animated. */
  async function scrollTo(offset: number, isAnimated: boolean, isCurrent: () => boolean) {
    const { scroll, scrollLength } = list.current!.getState();
    const way = offset - scroll;
    if (isAnimated && Math.abs(way) > 1.5 * scrollLength)
      await settled(list.current!.scrollToOffset({ offset: offset - Math.sign(way) * scrollLength, animated: false }));
    if (isCurrent()) await settled(list.current?.scrollToOffset({ offset, animated: isAnimated }));
  }
  const findTarget = useEffectEvent(() => {
    const { scroll, lastRow, end } = readEnds();
    if (course.kind === "to prompt") return { scroll, target: course.heldOffset };
    return { scroll, target: Math.min(Math.max(scroll, lastRow), end) };
  });
  const takeCourse = useEffectEvent(async (isCurrent: () => boolean) => {
    if (course.kind === "to end") {
      await scrollTo(readEnds().end, course.isAnimated, isCurrent);
      // The end may have moved on meanwhile. From now on the list follows it.
      const latest = performance.now() + LONGEST_SCROLL_MS;
      while (isFollowing && isCurrent() && performance.now() < latest) {
        await settled(list.current?.scrollToEnd({ animated: false }));
        await nextFrame();
        if (list.current && list.current.getState().distanceFromEnd <= END_TOLERANCE) return;
      }
      return;
    }
    let { isAnimated } = course;
    let goal: number | undefined;
    let arrival = performance.now();
    const latest = arrival + LONGEST_SCROLL_MS;
    while (performance.now() < Math.min(arrival + SETTLING_MS, latest)) {
      await nextFrame();
      if (!isCurrent()) return;
      const { scroll, target } = findTarget();
      const shift = Math.abs(target - scroll);
      if (target === goal && shift >= GREATEST_SHIFT) return;
      if (shift >= 0.5) await scrollTo(target, isAnimated, isCurrent);
      if (target !== goal) arrival = performance.now();
      goal = target;
      isAnimated = false;
    }
  });
  useEffect(() => {
    if (course.kind === "none" || course.kind === "waiting" || course.kind === "at prompt") return;
    let isCurrent = true;
    const arrived: Course = { ...course, kind: course.kind === "to prompt" ? "at prompt" : "none" };
    void takeCourse(() => isCurrent).then(() => {
      // The next course may be set already, but not drawn yet.
      if (isCurrent) setCourse((now) => (now === course ? arrived : now));
    });
    return () => void (isCurrent = false);
  }, [course, listHeight]);

  useImperativeHandle(ref, () => ({
    scrollToEnd: (isAnimated) => {
      // Otherwise the list might jump to its end by itself, as soon as the keyboard moves that.
      list.current?.cancelScroll();
      setCourse((now) => ({ ...now, kind: "to end", isAnimated }));
    },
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
      maintainScrollAtEnd={slack === 0 && (staysAtEnd || { on: { footerLayout: true } })}
      maintainScrollAtEndThreshold={END_TOLERANCE / Math.max(END_TOLERANCE, listHeight)}
      // Otherwise browsers would take horizontal drags, which open the drawer.
      className="flex-1 web:touch-pan-y"
      contentContainerStyle={{
        // Otherwise a list with a short answer would be too short to scroll the held prompt to the top.
        minHeight: heldKey === undefined ? undefined : course.heldOffset + listHeight + slack,
        paddingTop: topPadding,
        // Of its padding the list knows at once, of its footer's height only when that is laid out. So it can scroll
        // straight to its end while the keyboard opens.
        paddingBottom: room.height,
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
