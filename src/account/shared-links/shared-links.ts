import { sharedChatUrl, sharedCraftUrl } from "@/api/helpers";
import type { SharedChat, SharedCraft } from "@/api/records";

/** A public page of the user's. */
export type SharedLink = { id: string; title?: string; updatedAt: number; url: string };

/** An entry without an id has no page. */
export const linksToChats = (chats: readonly SharedChat[]): SharedLink[] =>
  chats.flatMap(({ chatId: id, title, updatedAt }) => (id ? [{ id, title, updatedAt, url: sharedChatUrl(id) }] : []));

export const linksToCrafts = (crafts: readonly SharedCraft[]): SharedLink[] =>
  crafts.map(({ id, updatedAt, craft }) => ({
    id,
    title: craft.attributes?.title,
    updatedAt,
    url: sharedCraftUrl(id),
  }));

/** Something shared between two requests moves a link to the next page as well: it shows in its first place only. */
export function withoutRepeats(pages: readonly SharedLink[][]): SharedLink[] {
  const seen = new Set<string>();
  return pages.flat().filter(({ id }) => !seen.has(id) && seen.add(id));
}
