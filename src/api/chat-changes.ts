import { useMutationState, type MutationFilters, type QueryClient } from "@tanstack/react-query";
import * as v from "valibot";

import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";
import { uniqueById } from "@/utils/unique-by-id";

import { changeItems, isNotIn } from "./cached-lists";
import type { ChatFolder, ChatHistoryItem } from "./records";

/**
 * What the user has changed of one chat or folder. The cached lists are always the server's; screens lay the changes
 * that it hasn't accepted yet on top of them. `id` is that of the chat or folder.
 */
export type ChatChange =
  | { type: "create"; id: string; name: string }
  | { type: "rename"; id: string; name: string }
  | { type: "delete"; id: string }
  | { type: "pin"; id: string; chat: ChatHistoryItem; isPinned: boolean }
  /** Into the folder `to`, or out of all folders. */
  | { type: "move"; id: string; chat: ChatHistoryItem; to: string | undefined };

/** In the `meta` of a mutation: what it changes. The result is known once the server has accepted it. */
export type ChangesOf<Variables, Result> = (variables: Variables, result?: Result) => readonly ChatChange[];

/**
 * What the server has deleted, by id, until a list contains it again. With the prompts that were still on their way to
 * the chat: if one arrives, the server stores the chat again.
 */
type Deleted = { latePrompts: Readonly<Record<string, readonly string[] | undefined>> };
/** At the next start only chats with late prompts still matter. */
const LatePromptsSchema = v.pipe(v.array(v.string()), v.minLength(1));
const useDeleted = accountStore<Deleted>()(() => ({ latePrompts: {} }), {
  name: "deleted",
  kept: { latePrompts: v.record(v.string(), v.fallback(v.optional(LatePromptsSchema), undefined)) },
});

/** Undefined if the chat or folder isn't deleted. */
export const latePromptsOf = (id: string) => ownValue(useDeleted.getState().latePrompts, id);

export const storeLatePrompts = (id: string, prompts: readonly string[] | undefined): void =>
  useDeleted.setState(({ latePrompts }) => ({ latePrompts: { ...latePrompts, [id]: prompts } }));

/** The response to a change may come after that to a later deletion. It must not put the chat into a list again. */
export const withoutDeleted = (changes: readonly ChatChange[]) => changes.filter(({ id }) => !latePromptsOf(id));

const pending: MutationFilters = { status: "pending", predicate: ({ meta }) => meta?.changesOf !== undefined };

/**
 * Query options that make a list of chats or folders show the pending changes:
 * `useQuery(useWithChanges(QO.ChatFolders))`.
 */
export function useWithChanges<Options extends { select?: (list: never) => unknown }>(options: Options): Options {
  const { select } = options;
  const changes = usePendingChanges();
  if (changes.length === 0) return options;
  return { ...options, select: (list: never) => select!(withChanges(list, changes)) };
}

/** The changes that the server hasn't accepted yet, the latest at the end. */
export function usePendingChanges(): readonly ChatChange[] {
  return useMutationState({ filters: pending, select: changesIn }).flat();
}

/** The same for code outside views. */
export const pendingChanges = (client: QueryClient): readonly ChatChange[] =>
  client.getMutationCache().findAll(pending).flatMap(changesIn);

const changesIn = ({ meta, state }: { meta?: Record<string, unknown>; state: { variables?: unknown } }) =>
  withoutDeleted((meta!.changesOf as ChangesOf<unknown, unknown>)(state.variables));

/** A response that lists chats or folders, after the changes. Making the same change twice does no harm. */
export function withChanges<List extends object>(list: List, changes: readonly ChatChange[]): List {
  const [creations, names, deletions] = [
    latest(changes, "create"),
    latest(changes, "rename"),
    latest(changes, "delete"),
  ];
  const [pins, moves] = [latest(changes, "pin"), latest(changes, "move")];

  const changeChats = (chats: readonly ChatHistoryItem[]) =>
    chats
      .filter(({ id }) => !deletions.has(id))
      .map((chat) => (names.has(chat.id) ? { ...chat, title: names.get(chat.id)!.name } : chat));

  const changeFolder = (folder: ChatFolder): ChatFolder => ({
    ...folder,
    name: names.get(folder.id)?.name ?? folder.name,
    chats: changeChats(rearrange(folder.chats ?? [], moves, ({ to }) => to === folder.id)),
  });

  return changeItems(list, (items, field) => {
    if (field === "tree") {
      const created: readonly ChatFolder[] = [...creations.values()].filter(isNotIn(items));
      const folders = [...created, ...(items as readonly ChatFolder[])];
      return folders.filter(({ id }) => !deletions.has(id)).map(changeFolder);
    }
    const chats = items as readonly ChatHistoryItem[];
    return changeChats(field === "pinnedChatHistory" ? rearrange(chats, pins, ({ isPinned }) => isPinned) : chats);
  });
}

/** The latest change of each chat or folder, the newest first. */
function latest<Type extends ChatChange["type"]>(changes: readonly ChatChange[], type: Type) {
  const isOfType = (change: ChatChange): change is Extract<ChatChange, { type: Type }> => change.type === type;
  return new Map(
    changes
      .filter(isOfType)
      .reverse()
      .filter(uniqueById())
      .map((change) => [change.id, change]),
  );
}

/** Takes the changed chats out of a list, and puts those at its top that belong there. */
function rearrange<Change extends { chat: ChatHistoryItem }>(
  chats: readonly ChatHistoryItem[],
  changes: ReadonlyMap<string, Change>,
  belongsHere: (change: Change) => boolean,
): ChatHistoryItem[] {
  const added = [...changes.values()].filter(belongsHere).map(({ chat }) => chat);
  return [...added, ...chats.filter(({ id }) => !changes.has(id))];
}
