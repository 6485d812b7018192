/*
 * Runs pollForVideo on fake timers against a load that rejects, and counts the loads while the
 * pauses grow, while the app is in the background, on its return and after the stop.
 */
import { focusManager } from "@tanstack/react-query";

import type { ChatSession } from "./chat-session";
import { pollForVideo } from "./video-consents";

const MINUTE = 60_000;

test("a video that doesn't come is asked for less and less often, and only while the app is in front", () => {
  jest.useFakeTimers();
  const load = jest.fn().mockRejectedValue(new Error("Offline"));
  const stop = pollForVideo({ chatId: "c", queryClient: { fetchQuery: load } } as unknown as ChatSession);
  const loadsIn = (minutes: number) => {
    load.mockClear();
    jest.advanceTimersByTime(minutes * MINUTE);
    return load.mock.calls.length;
  };
  // Pauses of 4, 5, 6.25, 7.8, 9.8 and 12.2 seconds put the sixth load at about 45 seconds.
  expect(loadsIn(1)).toBeGreaterThanOrEqual(6);
  expect(loadsIn(14)).toBeLessThan(35);

  focusManager.setFocused(false);
  expect(loadsIn(10)).toBe(0);
  focusManager.setFocused(true);
  expect(load).toHaveBeenCalledTimes(1);

  stop();
  expect(loadsIn(10)).toBe(0);
});
