import { LegendList } from "@legendapp/list/react-native";
import { act, render } from "@testing-library/react-native";
import { useImperativeHandle } from "react";

import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

import { toThreadRows } from "../rows/thread-rows";
import { MessageList } from "./message-list";

jest.mock("@legendapp/list/react-native", () => ({ LegendList: jest.fn() }));

const SCREEN = 900;

beforeEach(() => jest.useFakeTimers());

function drawList(text: string, isFollowingEnd = true, onAwayFromEnd = jest.fn(), heldRow?: number) {
  jest.mocked(LegendList).mockImplementation(function List({ ref }: { ref?: React.Ref<object> }) {
    const getState = () => ({
      scroll: 0,
      scrollLength: SCREEN,
      positionAtIndex: () => 100,
      sizeAtIndex: () => SCREEN + 200,
      isFollowingEnd,
    });
    const scrollToOffset = () => new Promise(() => {});
    useImperativeHandle(ref, () => ({ getState, scrollToOffset }));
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
      keyboardInset={0}
      heldRow={heldRow}
      isEditing={false}
      isAnswering
      isFollowing
      onRowChange={jest.fn()}
      isAway={false}
      onAwayFromEnd={onAwayFromEnd}
      onUserScroll={jest.fn()}
    />,
  );
  return jest.mocked(LegendList).mock.lastCall![0] as unknown as { onScroll: () => void; estimatedItemSize: number };
}

test.each([
  { name: "the list is about to follow a tall new row", isFollowingEnd: true, isAway: false },
  { name: "the reader has left", isFollowingEnd: false, isAway: true },
])("the end counts as out of sight when $name: $isAway", ({ isFollowingEnd, isAway }) => {
  const onAwayFromEnd = jest.fn();
  drawList("Hello", isFollowingEnd, onAwayFromEnd).onScroll();
  jest.advanceTimersByTime(100);
  expect(onAwayFromEnd).toHaveBeenLastCalledWith(isAway);
});

test("the end counts as out of sight even if the scroll to the held prompt never ends", async () => {
  const onAwayFromEnd = jest.fn();
  drawList("Hello", false, onAwayFromEnd, 0);
  const isAwayAfter = async (ms: number) => {
    for (let time = 0; time < ms; time += 100) await act(() => jest.advanceTimersByTimeAsync(100));
    return onAwayFromEnd.mock.lastCall[0];
  };
  expect(await isAwayAfter(1000)).toBe(false);
  expect(await isAwayAfter(4000)).toBe(true);
});

test("a list of long answers draws few of them at first", () => {
  const rowsAtFirst = (text: string) => SCREEN / drawList(text).estimatedItemSize;
  expect(rowsAtFirst("One line")).toBeGreaterThan(5);
  expect(rowsAtFirst("A line\n\n".repeat(30))).toBeLessThan(2);
});
