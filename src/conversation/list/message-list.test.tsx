import { LegendList } from "@legendapp/list/react-native";
import { act, render } from "@testing-library/react-native";
import { useImperativeHandle } from "react";

import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { toThreadRows } from "../rows/thread-rows";
import { MessageList } from "./message-list";

jest.mock("@legendapp/list/react-native", () => ({ LegendList: jest.fn() }));

const SCREEN = 900;
/** The scroll offset, and the height of the only row. */
let offset: number;
let height: number;

beforeEach(() => {
  jest.useFakeTimers();
  [offset, height] = [0, SCREEN];
});

function drawList(text: string, onAwayFromEnd = jest.fn()) {
  jest.mocked(LegendList).mockImplementation(function List({ ref }: { ref?: React.Ref<object> }) {
    const getState = () => ({
      contentLength: height,
      scrollLength: SCREEN,
      distanceFromEnd: height - SCREEN - offset,
      positionAtIndex: () => 0,
      sizeAtIndex: () => height,
    });
    useImperativeHandle(ref, () => ({ getState }));
    return null;
  } as never);
  const parts: MessagePart[] = [{ type: "text", text }];
  const message = { id: "a", role: "assistant", status: "SUCCESS", parts } as ThreadMessage;
  render(
    <MessageList
      ref={null}
      rows={toThreadRows([message])}
      partsOf={() => parts}
      renderMessage={() => null}
      topPadding={0}
      bottomPadding={0}
      isEditing={false}
      isAnswering
      isFollowing
      onRowChange={jest.fn()}
      onAwayFromEnd={onAwayFromEnd}
      onUserScroll={jest.fn()}
    />,
  );
  return jest.mocked(LegendList).mock.lastCall![0] as unknown as { onScroll: () => void; estimatedItemSize: number };
}

test.each([
  { name: "a tall new row takes away for a moment", ms: 60, isAway: false },
  { name: "the reader has left", ms: 150, isAway: true },
])("the end counts as out of sight when $name: $isAway", ({ ms, isAway }) => {
  const onAwayFromEnd = jest.fn();
  const { onScroll } = drawList("Hello", onAwayFromEnd);
  const scroll = (wait: number) => {
    onScroll();
    act(() => jest.advanceTimersByTime(wait));
  };
  height += 200;
  scroll(ms);
  offset += 200;
  scroll(150);
  expect(onAwayFromEnd.mock.calls.flat().includes(true)).toBe(isAway);
});

test("a list of long answers draws few of them at first", () => {
  const rowsAtFirst = (text: string) => SCREEN / drawList(text).estimatedItemSize;
  expect(rowsAtFirst("One line")).toBeGreaterThan(5);
  expect(rowsAtFirst("A line\n\n".repeat(30))).toBeLessThan(2);
});
