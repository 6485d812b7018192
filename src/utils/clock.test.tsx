/*
 * Checks that the shared clock gives a new view no stale time.
 */
import { act, renderHook } from "@testing-library/react-native";

import { useNow } from "./clock";

const MINUTE = 60_000;

test("a new view shows the current time, also when no other has used the clock for long, and follows it", () => {
  jest.useFakeTimers();
  const start = Date.now();
  // Nothing listens during these ten minutes, so no tick renews the stored time.
  jest.advanceTimersByTime(10 * MINUTE);
  const seen: number[] = [];
  renderHook(() => seen.push(useNow() - start));
  act(() => jest.advanceTimersByTime(MINUTE));
  expect(seen).toEqual([10 * MINUTE, 11 * MINUTE]);
});
