import type { QueryClient } from "@tanstack/react-query";
import type { StoreApi } from "zustand/vanilla";

import type { ChatAttachment } from "@/api/attachments";
import type { StreamChat } from "@/api/chats";
import type { TurnHaptics } from "@/utils/haptics";

import type { ComposerLayoutStore } from "../composer/composer-layout";
import type { StreamingStore } from "../live/streaming-store";
import type { StagedItemsStore } from "../staged/staged-items";
import type { ChatStore } from "../store/chat-store";
import type { RowStates } from "../store/row-states";
import type { ThreadMessage } from "../tree/message-tree";

/** The light at the first prompt of a chat. */
export type FirstPromptGlow = {
  /** Each new number plays the animation once. */
  seq: number;
  /** Keeps the light on while the answer is awaited. */
  sustain: boolean;
};

/** The message whose menu is open. */
export type MessageMenuTarget = {
  /** Where the user pressed, in window coordinates. */
  x: number;
  y: number;
  text: string;
  /** Undefined if the message can't be edited now. */
  onEdit?: () => void;
};

/**
 * The state and the actions of one open chat. Several can be open at once. If the user leaves the screen while an
 * answer is being generated, the session goes on, and the next screen of the chat uses it again.
 */
export type ChatSession = {
  readonly chatId: string;
  /** Changes when the user turns the chat into a project. */
  projectId?: string;
  readonly chatStore: ChatStore;
  readonly streamingStore: StreamingStore;
  readonly staged: StagedItemsStore;
  readonly composerLayout: ComposerLayoutStore;
  readonly messageMenu: StoreApi<{ target: MessageMenuTarget | null }>;
  readonly glow: StoreApi<FirstPromptGlow>;
  readonly rowStates: RowStates;
  readonly queryClient: QueryClient;
  readonly streamChat: StreamChat;
  /** The haptics of the latest turn. */
  haptics?: TurnHaptics;
  /** The latest load of the server's copy. The next prompt waits for it. `startedAt` is a time of `performance.now()`. */
  refresh?: { startedAt: number; done: Promise<void> };

  /** Sends the composer's content, if that is possible now. */
  readonly send: () => void;
  readonly stop: () => void;
  /** Generates a new answer for the same prompt. */
  readonly regenerate: (answer: ThreadMessage) => void;
  /** Sends an edited prompt, with its remaining attachments. */
  readonly edit: (prompt: ThreadMessage, text: string, attachments?: ChatAttachment[]) => void;
};
