import { TimeoutError } from "./errors";

const TIME_LIMIT_MS = 30_000;
/** Once the response has begun: a long chat takes more time on a slow network. */
const RESPONSE_LIMIT_MS = 2 * 60_000;

/**
 * Aborts a request without a response, for which React Native's `fetch` would wait for ever. `send` can call `onBegun`
 * when the response begins, which then has more time.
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
    send(controller.signal, () => endAfter(RESPONSE_LIMIT_MS)).then(resolve, reject);
  }).finally(() => {
    clearTimeout(timer);
    signal?.removeEventListener("abort", stop);
  });
}
