import { randomUUID } from "@/platform/device/random-uuid";

import { postV1ThreadMessage } from "../operations";

/** The user's decision on a proposed video. */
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
