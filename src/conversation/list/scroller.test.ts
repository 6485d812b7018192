import type { LegendListRef } from "@legendapp/list/react-native";

import { createScroller, currentOffset, endOffset } from "./scroller";

test.each([
  { name: "fits on the screen", contentLength: 490, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled to its end", contentLength: 2000, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled up", contentLength: 2000, distanceFromEnd: 300, toGo: 300 },
])("the way to the end of a list that $name", ({ toGo, ...state }) => {
  const list = { getState: () => ({ ...state, scrollLength: 915 }) } as unknown as LegendListRef;
  expect(endOffset(list) - currentOffset(list)).toBe(toGo);
});

describe("a list that has come to rest", () => {
  beforeEach(() => {
    jest.useFakeTimers();
    globalThis.requestAnimationFrame = (callback) => Number(setTimeout(callback, 16));
  });

  test.each([
    { name: "is put back after a small shift", shiftsTo: 227, offsetThen: 228, rests: 228 },
    { name: "stays where something else has scrolled it", shiftsTo: 100, offsetThen: 228, rests: 100 },
    { name: "is left alone when its target moves on", shiftsTo: 228, offsetThen: 300, rests: 228 },
  ])("$name", async ({ shiftsTo, offsetThen, rests }) => {
    let scrolled = 0;
    let targetOffset = 228;
    const list = {
      getState: () => ({ contentLength: 2000, scrollLength: 915, distanceFromEnd: 1085 - scrolled }),
      scrollToOffset: async ({ offset }: { offset: number }) => void (scrolled = offset),
    } as unknown as LegendListRef;
    void createScroller().scrollTo(list, () => targetOffset, false);
    await jest.advanceTimersByTimeAsync(250);
    expect(scrolled).toBe(228);
    scrolled = shiftsTo;
    targetOffset = offsetThen;
    await jest.advanceTimersByTimeAsync(500);
    expect(scrolled).toBe(rests);
  });
});
