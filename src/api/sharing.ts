import { sendRequest } from "@/platform/device/send-request";
import { CRAFT_WEBSITE_URL, REVALIDATION_SECRET, ZEPHAL_WEB_BASE_URL } from "@/platform/settings";
import { logger } from "@/utils/logger";
import { untilSignOut } from "@/utils/stores";

import type { PostV1UserShareChatHistoryResponse } from "./generated/types.gen";
import {
  getV1UserCraftsCheck,
  postV1UserCraftsShare,
  postV1UserShareChat,
  postV1UserShareChatHistory,
} from "./operations";
import type { CraftContent } from "./records";
import { withTimeLimit } from "./time-limit";

export const projectShareUrl = (projectId: string) => `${ZEPHAL_WEB_BASE_URL}/chat/projects/${projectId}`;
export const sharedChatUrl = (sharedChatId: string) => `${ZEPHAL_WEB_BASE_URL}/chat/share/${sharedChatId}`;
export const sharedCraftUrl = (sharedCraftId: string) => `${CRAFT_WEBSITE_URL}/shared/${sharedCraftId}`;

/** Publishes a copy of a chat and returns its address. */
export async function shareChat(chatId: string, chatTitle: string): Promise<string> {
  const { data } = await postV1UserShareChat({
    body: { chatId, chatTitle, isAnonymous: false, isProjectChat: false },
    throwOnError: true,
  });
  const { sharedChatId } = data.data;
  if (!sharedChatId) throw new Error("Zephal did not return a shared chat.");
  await revalidateSharedChat(sharedChatId);
  return sharedChatUrl(sharedChatId);
}

/**
 * If the chat was shared before, the web site has an old page in its cache. Without this the link would show that one.
 */
async function revalidateSharedChat(chatId: string): Promise<void> {
  if (!REVALIDATION_SECRET) return;
  try {
    await withTimeLimit((signal) =>
      sendRequest(`${ZEPHAL_WEB_BASE_URL}/api/revalidateSharedChat`, {
        method: "POST",
        headers: { "Content-Type": "application/json", secret: REVALIDATION_SECRET },
        body: JSON.stringify({ chatId }),
        signal,
      }),
    );
  } catch (failure) {
    logger.error(failure, "ERROR/CHAT/SHARE_REVALIDATE_FAILED", { chatId });
  }
}

export const SHARED_LINKS_PER_PAGE = 10;

/** One page of the user's shared chats, newest first. Pages count from 1. */
export async function getSharedChatsPage(page: number): Promise<PostV1UserShareChatHistoryResponse["data"]> {
  const { data } = await postV1UserShareChatHistory({
    body: { limit: SHARED_LINKS_PER_PAGE, page, sortBy: "createdAt", sortOrder: "desc" },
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

/** Publishes a craft, unless it is shared already, and returns its address. */
export async function shareCraft(input: CraftToShare): Promise<string> {
  const { index, messageId } = input;
  const check = getV1UserCraftsCheck({ query: { index: String(index), messageId } });
  const { data: existing } = await untilSignOut(check);
  if (existing?.data?.id) return sharedCraftUrl(existing.data.id);

  const { data } = await postV1UserCraftsShare({
    body: { ...input, access: "public", edited: false, identity: "default", watermark: true },
    throwOnError: true,
  });
  if (!data.data.id) throw new Error("Zephal did not return a shared craft.");
  return sharedCraftUrl(data.data.id);
}
