import { TimeoutError } from "./errors";

const TIME_LIMIT_MS = 30_000;
/** For a response that has begun: a long chat takes its time on a slow network. */
const LONGEST_RESPONSE_MS = 2 * 60_000;

/**
 * Ends a request that nothing answers, which the phone's own `fetch` would wait for without end. `send` may tell when
 * the response begins.
 */
export function withTimeLimit<Result>(
  send: (signal: AbortSignal, onBegun: () => void) => Promise<Result>,
  signal?: AbortSignal | null,
  limit = TIME_LIMIT_MS,
): Promise<Result> {
  const controller = new AbortController();
  const stop = () => controller.abort(signal?.reason);
  if (signal?.aborted) stop();
  signal?.addEventListener("abort", stop);
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<Result>((resolve, reject) => {
    function endAfter(wait: number) {
      clearTimeout(timer);
      timer = setTimeout(() => {
        reject(new TimeoutError());
        controller.abort();
      }, wait);
    }
    endAfter(limit);
    send(controller.signal, () => endAfter(LONGEST_RESPONSE_MS)).then(resolve, reject);
  }).finally(() => {
    clearTimeout(timer);
    signal?.removeEventListener("abort", stop);
  });
}
