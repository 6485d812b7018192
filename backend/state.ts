import type { Attachment, ChatThread, UserSettings, UserStatus } from "../src/api/generated/types.gen.ts";
import type { Account, Mail } from "./sign-in/accounts.ts";

export type Chat = {
  id: string;
  ownerId: string;
  title: string;
  updatedAt: number;
  thread: ChatThread;
  projectId?: string;
  /** The owner shares it with the members of its project. */
  isShared?: boolean;
};

export type Folder = { id: string; name: string; chatIds: string[] };

/** What the service keeps for one account. */
export type Person = {
  id: string;
  status: UserStatus;
  settings: UserSettings;
  folders: Folder[];
  pinnedChatIds: string[];
  vault: Attachment[];
};

/** All that the service knows. It lives in memory and begins anew with each start. */
export type State = {
  accounts: Map<string, Account>;
  mails: Mail[];
  /** Counts the tokens given out, so that earlier ones can be refused. */
  tokenCount: number;
  people: Map<string, Person>;
  chats: Map<string, Chat>;
};

export const emptyState = (): State => ({
  accounts: new Map(),
  mails: [],
  tokenCount: 0,
  people: new Map(),
  chats: new Map(),
});

/** One running service. `state` is replaced when a test asks for a fresh start. */
export type Service = { origin: string; craftOrigin: string; state: State };
