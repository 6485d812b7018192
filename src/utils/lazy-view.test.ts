/*
 * Runs `loadCode` on fake timers with a loader that fails twice, so both waits of 3000 ms fit into
 * the advanced minute.
 */
import { loadCode } from "./lazy-view";

test("code that can't be loaded is tried again until it can", async () => {
  jest.useFakeTimers();
  const load = jest
    .fn(async () => "code")
    .mockRejectedValueOnce(new Error("offline"))
    .mockRejectedValueOnce(new Error("offline"));
  const code = loadCode(load);
  await jest.advanceTimersByTimeAsync(60_000);
  await expect(code).resolves.toBe("code");
  expect(load).toHaveBeenCalledTimes(3);
});
