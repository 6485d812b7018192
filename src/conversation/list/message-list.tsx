import { LegendList, type LegendListRef } from "@legendapp/list/react-native";
import { useEffect, useImperativeHandle, useRef, type ReactNode, type Ref } from "react";

import { RowVisibility } from "@/design/lists/row-visibility";
import { useReducedMotion } from "@/design/theme/reduced-motion";

import { estimateRowSize } from "../rows/estimate-row-size";
import type { ThreadRow } from "../rows/thread-rows";
import { DRAW_DISTANCE, END_TOLERANCE, SIDE_PADDING } from "./geometry";
import { isTallTurn } from "./turn-hold";

/** Rows that are expected to be about equally high share what the list learns about their heights. */
const sizeClassOf = (row: ThreadRow) =>
  `${row.message.role} ${Math.round(Math.log2(Math.max(1, estimateRowSize(row))) * 2)}`;

/** For a kind of row of which none has been measured. Too much of it would leave the list without places for rows. */
const FIRST_ESTIMATE = 120;

const VIEWABLE = { itemVisiblePercentThreshold: 50 };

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
  renderMessage: (row: ThreadRow) => ReactNode;
  topPadding: number;
  bottomPadding: number;
  /** The row of the prompt that is held at the top while its answer grows. */
  heldRow?: number;
  /** So much of a tall prompt stays in sight when it is held. */
  heldHeight: number;
  /** The row that is being edited, which moves to the top. */
  editedRow?: number;
  /** The list keeps to its end while its rows grow, unless the reader has left it. */
  isFollowing: boolean;
  onRowChange: () => void;
  onAwayFromEnd: (isAway: boolean) => void;
};

export function MessageList({
  ref,
  rows,
  renderMessage,
  topPadding,
  bottomPadding,
  heldRow,
  heldHeight,
  editedRow,
  isFollowing,
  onRowChange,
  onAwayFromEnd,
}: MessageListProps) {
  const list = useRef<LegendListRef>(null);
  const shownHold = useRef<string>(undefined);
  const isStill = useReducedMotion();

  const isAwayFromEnd = () => (list.current?.getState().distanceFromEnd ?? 0) > END_TOLERANCE;
  const placeReport = useRef(0);

  /** In the next frame: the space below a held turn changes only after the rows. */
  function reportPlace() {
    cancelAnimationFrame(placeReport.current);
    placeReport.current = requestAnimationFrame(() => onAwayFromEnd(isAwayFromEnd()));
  }

  useImperativeHandle(ref, () => ({
    scrollToEnd: (isAnimated) => void list.current?.scrollToEnd({ animated: isAnimated }),
    keepToEnd: () => {
      if (isAwayFromEnd()) return;
      requestAnimationFrame(() => void list.current?.scrollToEnd({ animated: false }));
    },
    letGoOfEnd: () => {
      if (!isFollowing || !list.current || isAwayFromEnd()) return;
      void list.current.scrollToOffset({ offset: list.current.getState().scroll, animated: false });
    },
  }));

  useEffect(() => {
    if (editedRow === undefined) return;
    const frame = requestAnimationFrame(() => {
      void list.current?.scrollToIndex({ index: editedRow, viewOffset: topPadding, animated: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [editedRow, topPadding]);

  /** Told again at each change of the space below the turn; only a new turn moves the list. */
  function showHeldTurn(key: string | undefined) {
    if (key === undefined || key === shownHold.current) return;
    shownHold.current = key;
    if (editedRow !== undefined) return;
    requestAnimationFrame(() => void list.current?.scrollToEnd({ animated: !isStill }));
  }

  return (
    <LegendList
      ref={list}
      data={rows}
      keyExtractor={(row) => row.key}
      renderItem={({ item }) => <RowVisibility>{renderMessage(item)}</RowVisibility>}
      recycleItems={false}
      getItemType={sizeClassOf}
      estimatedItemSize={FIRST_ESTIMATE}
      drawDistance={DRAW_DISTANCE}
      viewabilityConfig={VIEWABLE}
      initialScrollAtEnd
      maintainVisibleContentPosition
      maintainScrollAtEnd={isFollowing ? { animated: false } : false}
      anchoredEndSpace={
        heldRow === undefined || isTallTurn(rows, heldRow)
          ? undefined
          : {
              anchorIndex: heldRow,
              anchorOffset: topPadding,
              anchorMaxSize: editedRow === undefined ? heldHeight : undefined,
              onReady: ({ anchorKey }) => showHeldTurn(anchorKey),
            }
      }
      // A browser would take a sideways drag, which belongs to the drawer.
      className="flex-1 web:touch-pan-y"
      contentContainerStyle={{
        paddingTop: topPadding,
        paddingBottom: bottomPadding,
        paddingLeft: SIDE_PADDING,
        paddingRight: SIDE_PADDING,
      }}
      showsVerticalScrollIndicator={false}
      onScroll={reportPlace}
      onItemSizeChanged={() => {
        onRowChange();
        reportPlace();
      }}
      onReady={onRowChange}
    />
  );
}
