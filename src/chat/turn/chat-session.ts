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

/** The glow at a chat's first prompt: it plays for each new number, and stays while it is held. */
export type FirstPromptGlow = {
  seq: number;
  sustain: boolean;
};

/** The message whose menu is open. */
export type MessageMenuTarget = {
  /** Where the finger was, on the page. */
  x: number;
  y: number;
  text: string;
  /** Missing while the message can't be edited. */
  onEdit?: () => void;
};

/**
 * An open chat: all that belongs to it alone, and what one can do in it. Several can be open at once. It stays with a
 * turn that outlives the screen, and a later screen of the chat takes it over.
 */
export type ChatSession = {
  readonly chatId: string;
  /** Another one once a project has been made of the chat. */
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
  /** Those of the latest turn. */
  haptics?: TurnHaptics;
  /** The latest load of what the server has: the next prompt follows it. */
  refresh?: { startedAt: number; done: Promise<void> };

  /** Sends what the composer holds, if it can be sent now. */
  readonly send: () => void;
  readonly stop: () => void;
  /** Has the prompt of an answer answered once more. */
  readonly regenerate: (answer: ThreadMessage) => void;
  /** Sends a changed prompt, with those of its attachments that stay. */
  readonly edit: (prompt: ThreadMessage, text: string, attachments?: ChatAttachment[]) => void;
};
