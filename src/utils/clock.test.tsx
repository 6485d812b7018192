import { act, renderHook } from "@testing-library/react-native";

import { useNow } from "./clock";

const MINUTE = 60_000;

test("a view begins with the present time, however long nobody looked at the clock, and follows it", () => {
  jest.useFakeTimers();
  const start = Date.now();
  jest.advanceTimersByTime(10 * MINUTE);
  const seen: number[] = [];
  renderHook(() => seen.push(useNow() - start));
  act(() => jest.advanceTimersByTime(MINUTE));
  expect(seen).toEqual([10 * MINUTE, 11 * MINUTE]);
});
