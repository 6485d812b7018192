import { TimeoutError } from "./errors";

const TIME_LIMIT_MS = 30_000;
/** For an answer that has begun: a long chat takes its time on a slow network. */
const LONGEST_ANSWER_MS = 2 * 60_000;

/**
 * Ends a request that nothing answers, which the phone's own `fetch` would wait for without end. `send` may tell when
 * the answer begins.
 */
export function withTimeLimit<Answer>(
  send: (signal: AbortSignal, onBegun: () => void) => Promise<Answer>,
  signal?: AbortSignal | null,
  limit = TIME_LIMIT_MS,
): Promise<Answer> {
  const controller = new AbortController();
  const stop = () => controller.abort(signal?.reason);
  if (signal?.aborted) stop();
  signal?.addEventListener("abort", stop);
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<Answer>((resolve, reject) => {
    function endAfter(wait: number) {
      clearTimeout(timer);
      timer = setTimeout(() => {
        reject(new TimeoutError());
        controller.abort();
      }, wait);
    }
    endAfter(limit);
    send(controller.signal, () => endAfter(LONGEST_ANSWER_MS)).then(resolve, reject);
  }).finally(() => {
    clearTimeout(timer);
    signal?.removeEventListener("abort", stop);
  });
}
