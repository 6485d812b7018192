import type { MutationFunction, QueryClient } from "@tanstack/react-query";

import { writeLists } from "../cached-lists";
import { unansweredPrompts } from "../chats/unanswered-prompts";
import {
  pendingChanges,
  storeLatePrompts,
  withChanges,
  withoutDeleted,
  type ChangesOf,
  type ChatChange,
} from "../chat-changes";
import { isChatList, QO } from "../queries";
import { defineMutation, type Options } from "./define-mutation";

/**
 * A mutation that changes chats or folders. Lists show its changes at once, and are only written when the server has
 * accepted them.
 */
export const defineChatChange = <Result, Variables>(
  mutationFn: MutationFunction<Result, Variables>,
  changesOf: ChangesOf<Variables, Result>,
  options?: Pick<Options<Result, Variables>, "isRepeatable" | "subjects" | "queues" | "isUrgent">,
) =>
  defineMutation(mutationFn, {
    isRepeatable: true,
    meta: { changesOf },
    subjects: (variables) => changesOf(variables).flatMap(subjectsOf),
    // The server may write all folders with their chats at each change of one.
    queues: () => ["folders"],
    ...options,
    onSuccess: (result, variables, _turn, { client }) =>
      showMadeChanges(client, withoutDeleted(changesOf(variables, result))),
    onError: (_failure, _variables, _turn, { client }) => void client.invalidateQueries({ predicate: isChatList }),
  });

export const subjectOf = (type: ChatChange["type"], id: string) => `${type} ${id}`;

/** A deletion takes the place of all other changes. */
const subjectsOf = ({ type, id }: ChatChange): string[] =>
  type === "delete" ? [subjectOf("rename", id), subjectOf("pin", id), subjectOf("move", id)] : [subjectOf(type, id)];

/** Writes changes that the server has made into the lists, and loads them again. */
export async function showMadeChanges(client: QueryClient, changes: readonly ChatChange[]): Promise<void> {
  await writeLists(client, { predicate: isChatList }, (list) => withChanges(list, changes));
  for (const change of changes) {
    if (change.type === "rename") {
      client.setQueryData(QO.ChatTitle(change.id).queryKey, change.name);
      // Pins and moves that are still on their way carry a copy of the chat.
      for (const other of pendingChanges(client))
        if ("chat" in other && other.id === change.id) other.chat.title = change.name;
    }
    if (change.type === "delete") markDeleted(client, change.id);
  }
}

/** Also removes the chat's messages from the cache, as soon as no screen shows them. They would stay there for days. */
export function markDeleted(client: QueryClient, chatId: string): void {
  storeLatePrompts(chatId, unansweredPrompts(chatId));
  const cache = client.getQueryCache();
  const entry = cache.find({ queryKey: QO.ChatHistoryById(chatId).queryKey, exact: true });
  if (!entry) return;
  if (entry.getObserversCount() === 0) return cache.remove(entry);
  const stop = cache.subscribe(({ query, type }) => {
    if (query !== entry || entry.getObserversCount() > 0) return;
    stop();
    if (type !== "removed") cache.remove(entry);
  });
}
