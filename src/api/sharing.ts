import { CRAFT_WEBSITE_URL, ZEPHAL_WEB_BASE_URL } from "@/platform/settings";
import { interfaceLanguage } from "@/i18n";

import type { PostV1UserShareChatHistoryResponse } from "../generated/types.gen";
import { getV1UserCraftsCheck, postV1UserCraftsShare, postV1UserShareChatHistory } from "../operations";
import type { CraftContent } from "../records";

export const projectShareUrl = (projectId: string) => `${ZEPHAL_WEB_BASE_URL}/chat/projects/${projectId}`;
export const sharedChatUrl = (sharedChatId: string) => `${ZEPHAL_WEB_BASE_URL}/chat/share/${sharedChatId}`;
export const sharedCraftUrl = (sharedCraftId: string) => `${CRAFT_WEBSITE_URL}/shared/${sharedCraftId}`;

const SHARED_CHATS_PER_PAGE = 10;

/** One page of the user's shared chats, newest first. Pages count from 1. */
export async function getSharedChatsPage(page: number): Promise<PostV1UserShareChatHistoryResponse["data"]> {
  const { data } = await postV1UserShareChatHistory({
    body: { limit: SHARED_CHATS_PER_PAGE, page, sortBy: "createdAt", sortOrder: "desc" },
    throwOnError: true,
  });
  return data.data;
}

export type CraftToShare = {
  chatId: string;
  messageId: string;
  /** Its place among the crafts of the message, from 0. */
  index: number;
  craft: CraftContent;
};

/** Gives the public address of a craft, which is shared once only. */
export async function shareCraft(input: CraftToShare): Promise<string> {
  const { index, messageId } = input;
  const { data: existing } = await getV1UserCraftsCheck({ query: { index: String(index), messageId } });
  if (existing?.data?.id) return sharedCraftUrl(existing.data.id);

  const { data } = await postV1UserCraftsShare({
    body: { ...input, access: "public", edited: false, identity: "default", watermark: true },
    throwOnError: true,
  });
  if (!data.data.id) throw new Error("Zephal did not return a shared craft.");
  return sharedCraftUrl(data.data.id);
}

/** "3 Feb 2026", in the order and the words of the interface language. Empty for a date that can't be read. */
export function formatSharedDate(date: number | string): string {
  if (Number.isNaN(new Date(date).getTime())) return "";
  const format = new Intl.DateTimeFormat(interfaceLanguage(), { day: "numeric", month: "short", year: "numeric" });
  return format.format(new Date(date));
}
