import type { SharedChat, SharedCraft } from "@/api/records";
import { sharedChatUrl, sharedCraftUrl } from "@/api/sharing";
import { interfaceLanguage } from "@/i18n";
import { dateFormat } from "@/i18n/formats";

/** The public page of a shared chat or craft. */
export type SharedLink = { id: string; title?: string; updatedAt?: number | string; url: string };

/** Leaves out chats without an id, which have no page. */
export const linksToChats = (chats: readonly SharedChat[]): SharedLink[] =>
  chats.flatMap(({ chatId: id, title, updatedAt }) => (id ? [{ id, title, updatedAt, url: sharedChatUrl(id) }] : []));

export const linksToCrafts = (crafts: readonly SharedCraft[]): SharedLink[] =>
  crafts.map(({ id, updatedAt, craft }) => ({
    id,
    title: craft.attributes?.title,
    updatedAt,
    url: sharedCraftUrl(id),
  }));

/** "3 Feb 2026", in the interface language. Empty for an invalid date. */
export function formatSharedDate(date: number | string = ""): string {
  if (Number.isNaN(new Date(date).getTime())) return "";
  const format = dateFormat(interfaceLanguage(), { day: "numeric", month: "short", year: "numeric" });
  return format.format(new Date(date));
}
