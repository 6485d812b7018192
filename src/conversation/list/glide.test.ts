import type { LegendListRef } from "@legendapp/list/react-native";

import { createGlide, currentPlace, endPlace } from "./glide";

test.each([
  { name: "fits on the screen", contentLength: 490, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled to its end", contentLength: 2000, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled up", contentLength: 2000, distanceFromEnd: 300, toGo: 300 },
])("the way to the end of a list that $name", ({ toGo, ...state }) => {
  const list = { getState: () => ({ ...state, scrollLength: 915 }) } as unknown as LegendListRef;
  expect(endPlace(list) - currentPlace(list)).toBe(toGo);
});

describe("a list that has come to rest", () => {
  beforeEach(() => {
    jest.useFakeTimers();
    globalThis.requestAnimationFrame = (callback) => Number(setTimeout(callback, 16));
  });
  afterEach(() => jest.useRealTimers());

  test.each([
    { name: "is put back when it slips", slipsTo: 227, placeThen: 228, rests: 228 },
    { name: "stays where something else has scrolled it", slipsTo: 100, placeThen: 228, rests: 100 },
    { name: "is left alone when its place moves on", slipsTo: 228, placeThen: 300, rests: 228 },
  ])("$name", async ({ slipsTo, placeThen, rests }) => {
    let scrolled = 0;
    let place = 228;
    const list = {
      getState: () => ({ contentLength: 2000, scrollLength: 915, distanceFromEnd: 1085 - scrolled }),
      scrollToOffset: async ({ offset }: { offset: number }) => void (scrolled = offset),
    } as unknown as LegendListRef;
    void createGlide().to(list, () => place, false);
    await jest.advanceTimersByTimeAsync(250);
    expect(scrolled).toBe(228);
    scrolled = slipsTo;
    place = placeThen;
    await jest.advanceTimersByTimeAsync(500);
    expect(scrolled).toBe(rests);
  });
});
