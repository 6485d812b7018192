export type EventStreamOptions = {
  lineEnd?: "\n" | "\r\n";
  /** Sends a few bytes at a time, so that chunks end within a line end, a frame or a character. */
  hasSmallChunks?: boolean;
};

const CARRIAGE_RETURN = 13;

export type EventStream = ReturnType<typeof openEventStream>;

/** A response body to which server-sent events are written. `disconnect` breaks its connection. */
export function openEventStream(
  { lineEnd = "\n", hasSmallChunks = false }: EventStreamOptions,
  disconnect: () => void,
) {
  const encoder = new TextEncoder();
  let controller: ReadableStreamDefaultController<Uint8Array>;
  let isOpen = true;
  const body = new ReadableStream<Uint8Array>({
    start: (own) => void (controller = own),
    cancel: () => void (isOpen = false),
  });

  async function write(text: string) {
    const bytes = encoder.encode(text.replaceAll("\n", lineEnd));
    if (!hasSmallChunks) {
      if (isOpen) controller.enqueue(bytes);
      return;
    }
    for (let at = 0, size = 1; at < bytes.length && isOpen; at += size) {
      // Sizes that vary, but are the same in each run. A chunk that reaches a line end stops between its two characters.
      size = 1 + ((at * 7) % 23);
      const lineEndAt = bytes.indexOf(CARRIAGE_RETURN, at);
      if (lineEndAt >= 0) size = Math.min(size, lineEndAt - at + 1);
      controller.enqueue(bytes.slice(at, at + size));
      await new Promise((resolve) => setTimeout(resolve, 1));
    }
  }

  return {
    body,
    isOpen: () => isOpen,
    send: (event: string, data: unknown) => write(`event: ${event}\ndata: ${JSON.stringify(data)}\n\n`),
    /** Ends the body in the middle of a frame. */
    async cutFrame(event: string, data: unknown) {
      const frame = `event: ${event}\ndata: ${JSON.stringify(data)}`;
      await write(frame.slice(0, frame.length - 12));
      this.close();
    },
    close() {
      if (isOpen) controller.close();
      isOpen = false;
    },
    /** Breaks the connection, as when the network is lost. */
    loseConnection() {
      if (isOpen) disconnect();
      isOpen = false;
    },
  };
}
