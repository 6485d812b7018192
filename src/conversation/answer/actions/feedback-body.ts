import type { SurveyAnswer, UserSettings } from "@/api/records";
import type { MessagePart } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";

export type Sentiment = "positive" | "negative";

export type Feedback = {
  sentiment: Sentiment;
  comment: string;
  message: ThreadMessage;
  parts: readonly MessagePart[];
  chatId: string;
  projectId?: string;
  settings?: UserSettings;
};

function feedbackType({ projectId, parts }: Feedback) {
  if (projectId) return "project_chat_feedback_event";
  if (parts.some((part) => part.type === "craft")) return "crafts_chat_feedback_event";
  if (JSON.stringify(parts).includes("DATA-ANALYSIS")) return "data_analysis_chat_feedback_event";
  return "chat_feedback_event";
}

/** The request body for a rating of an answer. */
export function feedbackBody(feedback: Feedback): SurveyAnswer {
  const { sentiment, comment, message, parts, chatId, settings } = feedback;
  return {
    type: feedbackType(feedback),
    sentiment,
    answer: { value: [comment] },
    imageGenerationMode: parts.some((part) => part.type === "image"),
    isLinkAttachment: false,
    isPDFAttachment: false,
    isMagic: message.isMagic ?? settings?.zephalMagic?.isEnabled ?? false,
    isWebAccess: settings?.webAccess?.isEnabled ?? false,
    metadata: { chatId, messageId: message.id, model: message.modelId },
  };
}
