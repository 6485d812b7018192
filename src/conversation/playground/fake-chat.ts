/*
 * Builds conversations that run without a server, from stored messages and from answers streamed
 * on a timer. `createFakeChat` opens a real session over a made-up tree and pairs it with a fake
 * stream. `startAnswer` and `ask` then add exchanges to the session's store, while the text of a
 * running answer goes through the stream and reaches the store when the answer ends. A chat has
 * one stream, so its answers have to run one after another.
 */
import { QueryClient } from "@tanstack/react-query";

import { insertMessages } from "@/chat/test-support";
import type { MessagePart } from "@/chat/parts/message-part";
import type { ChatSession } from "@/chat/turn/chat-session";
import { openChat } from "@/chat/turn/open-chat";
import { addPrompt, endExchange } from "@/chat/tree/exchanges";
import { createTree, ROOT_ID, type MessageTree } from "@/chat/tree/message-tree";

import { SAMPLE_ANSWER } from "./sample-text";

const text = (content: string): MessagePart[] => [{ type: "text", text: content }];

const PARAGRAPH =
  "The harbour wakes before the town does, and the first boats are back by the time the bakeries open their doors. ";

/** Markdown of about the given length, in which no section is like another. */
export function longAnswer(length: number): string {
  let answer = "";
  // The length is checked between sections, so the result may run over by part of a section, and a
  // length of 0 gives an empty text. Every fifth section has code and every seventh a table;
  // section 35 has both.
  for (let section = 1; answer.length < length; section++) {
    answer += `## Section ${section}\n\n${PARAGRAPH.repeat(2)}**Part ${section}** ends here.\n\n`;
    answer += `- first of ${section}\n- second, with \`code\`\n- third [link](https://example.org)\n\n`;
    if (section % 5 === 0) answer += "```ts\nconst harbour = await wake({ hour: 5 });\nreturn harbour.boats;\n```\n\n";
    if (section % 7 === 0) answer += "| Hour | Boats |\n|-----:|------:|\n| 5 | 12 |\n| 6 | 31 |\n\n";
  }
  return answer;
}

/**
 * Messages come in pairs of prompt and answer, so an odd count is rounded up: 5 gives the indexes
 * 0, 2 and 4, which is six messages. Each pair hangs below the answer before it, which makes a
 * single thread.
 */
export function storedTree(messageCount: number): MessageTree {
  let tree = createTree();
  let parent = ROOT_ID;
  for (let index = 0; index < messageCount; index += 2) {
    // Indexes 0, 10 and 20 get the sample, 6, 12 and 18 a long answer, and the others two to five
    // paragraphs, such as three for index 2.
    const answer =
      index % 10 === 0 ? SAMPLE_ANSWER : index % 3 === 0 ? longAnswer(3000) : PARAGRAPH.repeat((index % 5) + 1);
    // Prompts differ in length too: index 2 takes 74 characters of the paragraph and index 4 takes
    // 38. The last argument doesn't depend on the clock, so the same count builds the same tree.
    tree = insertMessages(
      tree,
      parent,
      [
        {
          id: `p${index}`,
          role: "user",
          status: "SUCCESS",
          parts: text(`Question ${index}: ${PARAGRAPH.slice(0, (index * 37) % 110)}`),
        },
        { id: `a${index}`, role: "assistant", status: "SUCCESS", parts: text(answer) },
      ],
      1_700_000_000_000 + index,
    );
    parent = `a${index}`;
  }
  return tree;
}

/** Takes the place of the stream from the server: publishes parts as those of a real answer are published. */
export function createFakeStream() {
  // `useSyncExternalStore` compares by identity, so `set` needs a new array each time; one changed
  // in place would not be drawn again.
  let parts: MessagePart[] = [];
  const listeners = new Set<() => void>();
  return {
    get: () => parts,
    set: (next: MessagePart[]) => {
      parts = next;
      listeners.forEach((listener) => listener());
    },
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

export type FakeStream = ReturnType<typeof createFakeStream>;
export type FakeChat = { id: string; session: ChatSession; store: ChatSession["chatStore"]; stream: FakeStream };

/**
 * Numbers the chats so that each has its own saved id.
 */
let created = 0;

/** With `loadingMs` the messages arrive only after that time. */
export function createFakeChat(messageCount: number, loadingMs = 0): FakeChat {
  // A chat that loads is opened without saved messages and gets the finished tree from a timer.
  const isLoading = loadingMs > 0;
  const tree = storedTree(messageCount);
  const session = openChat({
    savedId: `playground-${++created}`,
    newId: "",
    saved: isLoading ? undefined : tree,
    queryClient: new QueryClient(),
    streamChat: () => Promise.resolve(),
  });
  const store = session.chatStore;
  if (isLoading) setTimeout(() => store.getState().mergeSaved(tree), loadingMs);
  return { id: session.chatId, session, store, stream: createFakeStream() };
}

let sent = 0;

/** Adds a prompt and returns the id of its answer, which is still empty. */
export function startAnswer({ store, stream }: FakeChat, prompt: string): string {
  const id = `sent-${++sent}`;
  const chat = store.getState();
  // Empties the stream before the answer exists; otherwise its row would first show the text of
  // the answer before it.
  stream.set([]);
  const common = { parentId: ROOT_ID, timestamp: Date.now() };
  chat.change((conversation) =>
    addPrompt(conversation, {
      prompt: { ...common, id: `${id}-p`, role: "user", status: "SUCCESS", parts: text(prompt) },
      answer: { ...common, id, role: "assistant", status: "LOADING", parts: [] },
    }),
  );
  return id;
}

/** Adds a prompt and streams its answer in pieces. */
export async function ask(
  chat: FakeChat,
  prompt: string,
  answer: string,
  { piece = 60, interval = 45 }: { piece?: number; interval?: number } = {},
): Promise<void> {
  const { store, stream } = chat;
  const id = startAnswer(chat, prompt);
  // Leaves the answer in "LOADING" for a while, so that the waiting state can be seen.
  await new Promise((resolve) => setTimeout(resolve, 700));
  store.getState().updateMessage(id, (node) => ({ ...node, status: "STREAMING" }));
  // The bound lets the last slice reach past the end: 130 characters in pieces of 60 are published
  // at 60, 120 and 180. An empty answer publishes nothing. `piece` must be above 0, or the loop
  // would not end.
  for (let length = piece; length < answer.length + piece; length += piece) {
    stream.set(text(answer.slice(0, length)));
    await new Promise((resolve) => setTimeout(resolve, interval));
  }
  // Rows stop reading the stream once the answer is over, so its parts are handed to the message
  // here.
  const parts = stream.get();
  store
    .getState()
    .change((conversation) => endExchange(conversation, id, parts, { kind: "answered", error: { message: "" } }));
}
