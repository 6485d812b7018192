import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";

import { MO, withCallbacks } from "@/api/mutations";
import { currentSettings } from "@/api/user-settings";
import type { MessagePart } from "@/chat/parts/message-part";
import { useChatId, useChatProjectId } from "@/chat/store/chat-provider";
import { useRowState } from "@/chat/store/row-states";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { PromptDialog } from "@/design/dialogs/prompt-dialog";
import { showFailure } from "@/design/dialogs/show-failure";
import { ICONS } from "@/design/header/icons";
import { HoldMenu, readPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";
import { hapticSuccess } from "@/utils/haptics";

import { ActionButton, DoneAction } from "./action-button";
import { feedbackBody, type Sentiment } from "./feedback-body";

const SENTIMENTS = {
  positive: {
    icon: "like",
    choice: "chat.feedback.goodResponse",
    done: "chat.feedback.ratedGood",
    event: "chat_feedback_thumbs_up",
  },
  negative: {
    icon: "dislike",
    choice: "chat.feedback.badResponse",
    done: "chat.feedback.ratedBad",
    event: "chat_feedback_thumbs_down",
  },
} as const;

type FeedbackButtonProps = {
  message: ThreadMessage;
  parts: readonly MessagePart[];
};

/** Lets the user rate an answer and add a comment. */
export function FeedbackButton(props: FeedbackButtonProps) {
  return props.message.modelId ? <Rating {...props} /> : null;
}

function Rating({ message, parts }: FeedbackButtonProps) {
  const t = useText();
  const [sent, setSent] = useRowState<Sentiment | null>(`${message.id} rating`, null);
  const send = useSendFeedback({ message, parts, onFailure: () => setSent(null) });
  const [commentedSentiment, setCommentedSentiment] = useState<Sentiment | null>(null);
  const [menu, setMenu] = useState<HoldMenuAnchor | null>(null);

  function choose(sentiment: Sentiment) {
    analytics.track({ name: SENTIMENTS[sentiment].event });
    setCommentedSentiment(sentiment);
  }

  function submit(sentiment: Sentiment, comment: string) {
    analytics.track({ name: "chat_feedback_modal_submit", parameters: { sentiment } });
    setCommentedSentiment(null);
    setSent(sentiment);
    hapticSuccess();
    send(sentiment, comment);
  }

  return (
    <>
      {sent ? (
        <DoneAction icon={ICONS[SENTIMENTS[sent].icon]} label={t(SENTIMENTS[sent].done)} />
      ) : (
        <ActionButton
          icon={ICONS.like}
          label={t("chat.feedback.rateResponse")}
          onPress={(event) => setMenu(readPress(event))}
        />
      )}
      <HoldMenu
        anchor={menu}
        rows={(["positive", "negative"] as const).map((sentiment) => ({
          icon: SENTIMENTS[sentiment].icon,
          label: t(SENTIMENTS[sentiment].choice),
          onPress: () => choose(sentiment),
        }))}
        onClose={() => setMenu(null)}
      />
      <PromptDialog
        multiline
        visible={commentedSentiment !== null}
        title={t("chat.feedback.title")}
        message={commentedSentiment ? t(`chat.feedback.${commentedSentiment}.message`) : undefined}
        placeholder={commentedSentiment ? t(`chat.feedback.${commentedSentiment}.placeholder`) : undefined}
        confirmLabel={t("chat.feedback.submit")}
        onConfirm={(comment) => commentedSentiment && submit(commentedSentiment, comment)}
        onCancel={() => setCommentedSentiment(null)}
      />
    </>
  );
}

function useSendFeedback({ message, parts, onFailure }: FeedbackButtonProps & { onFailure: () => void }) {
  const chatId = useChatId();
  const projectId = useChatProjectId();
  const queryClient = useQueryClient();
  const { mutate } = useMutation(
    withCallbacks(MO.SurveyCollect, {
      onError: (failure) => {
        onFailure();
        showFailure("chat.feedback.sendFailed", failure);
      },
    }),
  );
  return (sentiment: Sentiment, comment: string) => {
    const settings = currentSettings(queryClient);
    mutate({ body: feedbackBody({ sentiment, comment, message, parts, chatId, projectId, settings }) });
  };
}
