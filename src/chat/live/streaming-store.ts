import type { MessagePart } from "../parts/message-part";

const PUBLISHED_EVERY_MS = 45;

/**
 * The parts of the answer that is being generated. Only the rows of that answer subscribe to them, so that the rest of
 * the conversation isn't rendered again while it grows. Subscribers are called at most every 45 ms, on a display frame.
 */
export type StreamingStore = {
  get: () => MessagePart[];
  /** Publishes soon; an empty list at once. */
  set: (parts: MessagePart[]) => void;
  /** Publishes at once. */
  flush: (parts: MessagePart[]) => void;
  /** Returns a function that ends the subscription. */
  subscribe: (onPublished: () => void) => () => void;
  dispose: () => void;
};

export function createStreamingStore(): StreamingStore {
  let published: MessagePart[] = [];
  let pending = published;
  let publishedAt = -Infinity;
  let frame: number | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const subscribers = new Set<() => void>();

  const unschedule = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    clearTimeout(timer);
    frame = timer = undefined;
  };
  const publish = () => {
    unschedule();
    published = pending;
    publishedAt = performance.now();
    for (const onPublished of [...subscribers]) onPublished();
  };
  const publishOnFrame = () => {
    timer = undefined;
    frame = requestAnimationFrame(publish);
  };
  const flush = (parts: MessagePart[]) => {
    pending = parts;
    publish();
  };

  return {
    get: () => published,
    set: (parts) => {
      if (parts.length === 0) return flush(parts);
      pending = parts;
      if (frame !== undefined || timer !== undefined) return;
      const wait = publishedAt + PUBLISHED_EVERY_MS - performance.now();
      if (wait > 0) timer = setTimeout(publishOnFrame, wait);
      else publishOnFrame();
    },
    flush,
    subscribe: (onPublished) => {
      subscribers.add(onPublished);
      return () => void subscribers.delete(onPublished);
    },
    dispose: () => {
      unschedule();
      subscribers.clear();
      published = pending = [];
    },
  };
}
