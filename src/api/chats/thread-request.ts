import { deviceLocales } from "@/platform/device/locales";
import { deviceTimeZone } from "@/platform/device/time-zone";

import type { ChatAttachment } from "../attachments";
import { authService } from "../auth/auth-service";
import type { ThreadRequest, UserSettings } from "../generated/types.gen";

/** A prompt of a chat. The app chooses the ids of the prompt and of its answer. */
export type ChatTurnInput = {
  attachments?: ChatAttachment[];
  chatId: string;
  answerId: string;
  content: string;
  imageModel?: string;
  /** Undefined if the settings weren't loaded when the prompt was sent. They decide then. */
  isMagic?: boolean;
  promptId: string;
  model: string;
  parentId: string;
  projectId?: string;
  referencedChats: string[];
  videoModel?: string;
};

/** An advertising kit would add its request here. This build has none. */
const GRAVITY_SPEC: ThreadRequest["gravity_spec"] = {};

export function buildThreadRequest(input: ChatTurnInput, settings: UserSettings): ThreadRequest {
  return {
    attachments: input.attachments ?? [],
    chatId: input.chatId,
    gravity_context: gravityContext(input.chatId),
    gravity_spec: GRAVITY_SPEC,
    language: settings.aiLanguage,
    message: {
      childId: input.answerId,
      content: input.content,
      context: "",
      id: input.promptId,
      parentId: input.parentId,
    },
    metadata: {
      deepResearch: false,
      ...choicesOf(settings, input.isMagic),
      noImage: false,
      noTask: !settings.tasksMode?.isEnabled,
      preferredImageModel: input.imageModel,
      preferredVideoModel: input.videoModel,
      proFinderMode: false,
      projectId: input.projectId,
      referencedChats: input.referencedChats,
    },
    mode: "UNIFIED_CHAT",
    model: input.model,
  };
}

/** With magic, the server makes these choices itself. */
function choicesOf({ zephalMagic, focusMode, webAccess }: UserSettings, isMagic = zephalMagic?.isEnabled) {
  if (isMagic) return { zephalMagic: true };
  return {
    focusMode: focusMode?.isEnabled ? focusMode.mode : undefined,
    mcpConfig: { isEnabled: false },
    zephalMagic: false,
    webAccess: webAccess?.isEnabled ?? false,
  };
}

function gravityContext(chatId: string): ThreadRequest["gravity_context"] {
  const user = authService.currentUser();
  if (!user) return undefined;
  const locale = deviceLocales()[0]?.languageTag ?? "en-US";
  return {
    device: { device_type: "mobile", locale, os: "android", timezone: deviceTimeZone() },
    sessionId: chatId,
    user: { id: user.uid },
  };
}
