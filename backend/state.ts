import type {
  Attachment,
  ChatThread,
  CraftContent,
  ProjectRole,
  SurveyAnswer,
  UserSettings,
  UserStatus,
  VideoConsentDecision,
} from "../src/api/generated/types.gen.ts";

export type Account = {
  localId: string;
  email: string;
  emailVerified: boolean;
  displayName?: string;
  photoUrl?: string;
  password?: string;
  googleId?: string;
  createdAt: string;
  lastLoginAt: string;
  /** Tokens with a lower number count as expired. */
  validFromToken: number;
  /** The sessions of tokens with a lower number are over. */
  sessionsFromToken: number;
};

export type MailKind = "VERIFY_EMAIL" | "PASSWORD_RESET" | "VERIFY_AND_CHANGE_EMAIL";
export type Mail = {
  id: number;
  to: string;
  kind: MailKind;
  newEmail?: string;
  code: string;
  isUsed: boolean;
  at: number;
};

export type Chat = {
  id: string;
  ownerId: string;
  title: string;
  updatedAt: number;
  thread: ChatThread;
  projectId?: string;
  /** Whether the other members of its project can read it. */
  isShared?: boolean;
};

export type Folder = { id: string; name: string; chatIds: string[] };

/** What the server stores for an account, beside its sign-in. */
export type User = {
  id: string;
  status: UserStatus;
  settings: UserSettings;
  folders: Folder[];
  pinnedChatIds: string[];
  vault: Attachment[];
};

export type Invitation = { id: string; inviterId: string; at: number; isDismissed: boolean };
export type Member = { email: string; role: ProjectRole; /** Until it is accepted. */ invitation?: Invitation };

export type ProjectRecord = {
  id: string;
  ownerId: string;
  name: string;
  description: string;
  symbol?: string;
  systemPrompt?: string;
  updatedAt: number;
  isArchived: boolean;
  isDraft: boolean;
  isPublic: boolean;
  includesChats: boolean;
  allowsForking: boolean;
  allowsSearchIndexing: boolean;
  members: Member[];
  files: Attachment[];
  hasUnreadFiles: boolean;
};

/** A copy of the chat as it was when it was shared last. */
export type SharedChatRecord = {
  id: string;
  ownerId: string;
  chatId: string;
  title: string;
  updatedAt: number;
  thread: ChatThread;
};

export type SharedCraftRecord = {
  id: string;
  ownerId: string;
  messageId: string;
  index: number;
  updatedAt: number;
  craft: CraftContent;
};

/** `read` is missing until the bytes have arrived. */
export type StoredFile = { type: string; signature: string; size: number; read?: () => Uint8Array };

/** All data of the server. It is kept in memory only. */
export type State = {
  accounts: Map<string, Account>;
  mails: Mail[];
  /** Tokens are numbered, so that all up to a number can be made invalid. */
  tokenCount: number;
  users: Map<string, User>;
  chats: Map<string, Chat>;
  sharedChats: Map<string, SharedChatRecord>;
  sharedCrafts: Map<string, SharedCraftRecord>;
  projects: Map<string, ProjectRecord>;
  /** By their path below /files. */
  files: Map<string, StoredFile>;
  surveyAnswers: SurveyAnswer[];
  /** Resolves the consent that a video waits for, by its id. */
  consents: Map<string, (event: VideoConsentDecision["event"]) => void>;
};

export const emptyState = (): State => ({
  accounts: new Map(),
  mails: [],
  tokenCount: 0,
  users: new Map(),
  chats: new Map(),
  sharedChats: new Map(),
  sharedCrafts: new Map(),
  projects: new Map(),
  files: new Map(),
  surveyAnswers: [],
  consents: new Map(),
});

/** A running server. A reset by a test replaces its `state`. */
export type Server = {
  origin: string;
  craftOrigin: string;
  state: State;
  /** How many times faster than usual answers are written. */
  pace: number;
};
