/**
 * Cuts a stream of server-sent events into frames, which a blank line ends. The stream comes in pieces that may
 * begin and end anywhere, in the middle of a character too.
 */
export class FrameSplitter {
  private readonly decoder = new TextDecoder();
  private pending = "";
  private heldCarriageReturn = false;
  private endsInLineFeed = false;

  /** The length of the text that is no whole frame yet. */
  get pendingLength(): number {
    return this.pending.length;
  }

  /** Gives the frames that the piece completes. */
  push(bytes: Uint8Array): string[] {
    return this.append(this.decoder.decode(bytes, { stream: true }));
  }

  /** Gives the frames that the end completes, and the rest, which may have been cut off. */
  end(): { frames: string[]; rest: string } {
    return { frames: this.append(this.decoder.decode()), rest: this.pending };
  }

  private append(decoded: string): string[] {
    const text = this.withLineFeeds(decoded);
    // Only the new text is searched, so that a long frame in many pieces costs no more than a short one.
    const completes = text.includes("\n\n") || (this.endsInLineFeed && text.startsWith("\n"));
    if (text !== "") this.endsInLineFeed = text.endsWith("\n");
    this.pending += text;
    if (!completes) return [];
    const frames = this.pending.split("\n\n");
    this.pending = frames.pop() ?? "";
    return frames;
  }

  /** The two characters of a line end may come in two pieces. */
  private withLineFeeds(decoded: string): string {
    let text = this.heldCarriageReturn ? `\r${decoded}` : decoded;
    this.heldCarriageReturn = text.endsWith("\r");
    if (this.heldCarriageReturn) text = text.slice(0, -1);
    return text.includes("\r") ? text.replaceAll("\r\n", "\n") : text;
  }
}
