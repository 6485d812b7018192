import type { MessagePart, SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

/** What each view of an answer's parts is given. */
export type PartViewProps = {
  message: ThreadMessage;
  /** All parts of the message, long texts cut. */
  parts: readonly MessagePart[];
  /** The run of parts to draw, up to the one before `to`. */
  from: number;
  to: number;
  isAnswering: boolean;
  /** The same list for as long as no source joins it. */
  sources: readonly SourceLink[];
};
