import { TimeoutError } from "./errors";

const TIME_LIMIT_MS = 30_000;

/** Ends a request that nothing answers, which the phone's own `fetch` would wait for without end. */
export async function withTimeLimit<Answer>(
  send: (signal: AbortSignal) => Promise<Answer>,
  signal?: AbortSignal | null,
  limit = TIME_LIMIT_MS,
): Promise<Answer> {
  const controller = new AbortController();
  const stop = () => controller.abort(signal?.reason);
  if (signal?.aborted) stop();
  signal?.addEventListener("abort", stop);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new TimeoutError());
      controller.abort();
    }, limit);
  });
  try {
    return await Promise.race([send(controller.signal), silence]);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", stop);
  }
}
