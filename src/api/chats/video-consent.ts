import { randomUUID } from "@/platform/random-uuid";
import { sendRequest } from "@/platform/send-request";
import { REVALIDATION_SECRET, ZEPHAL_WEB_BASE_URL } from "@/platform/settings";
import { logger } from "@/utils/logger";

import { sharedChatUrl } from "../helpers/sharing";
import { postV1ThreadMessage, postV1UserShareChat, postV2UserSettings } from "../operations";
import { withTimeLimit } from "../time-limit";

/** Makes a public copy of a chat and gives its address. */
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

/** Has the web site draw the page anew when the chat had been shared before. The link works without that. */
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

/** The user's answer to a proposed video. */
export type VideoConsentReply = {
  aspectRatio: string;
  chatId: string;
  duration: number;
  ircid: string;
  shouldGenerateAudio: boolean;
  /** Only when the user changed the prompt. */
  editedPrompt?: string;
};

export async function replyToVideoConsent(reply: VideoConsentReply, accepted: boolean): Promise<void> {
  const { aspectRatio, chatId, ircid, ...choices } = reply;
  await postV1ThreadMessage({
    body: {
      chatId,
      event: {
        data: {
          action: "video_generation",
          ircid,
          validity: "ONCE",
          ...(accepted && { ...choices, aspectRatio }),
        },
        id: randomUUID(),
        name: "VIDEO_TOOL_CONSENT",
        status: accepted ? "SUCCESS" : "DECLINED",
      },
    },
    throwOnError: true,
  });
}

/** Turns magic, the service's own choice of models, on or off. The caller refreshes the cached settings. */
export async function setZephalMagic(isEnabled: boolean): Promise<void> {
  await postV2UserSettings({ body: { zephalMagic: { isEnabled } }, throwOnError: true });
}
