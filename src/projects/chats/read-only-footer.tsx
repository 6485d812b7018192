import Animated from "react-native-reanimated";

import { useChatColumn } from "@/answer-content/chat-column";
import { MO } from "@/api/mutations";
import { COMPOSER } from "@/chat/composer/composer-sizes";
import { useConversationContext } from "@/conversation/conversation-context";
import { Button } from "@/design/controls/button";
import { useChange } from "@/design/dialogs/use-change";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { projectChatAddress, useShowInPlace } from "../addresses";
import type { useChatRights } from "./use-chat-rights";

const FRAME = { paddingHorizontal: COMPOSER.marginX };

type ReadOnlyFooterProps = {
  projectId: string;
  chatId: string | undefined;
  rights: ReturnType<typeof useChatRights>;
};

/** Stands where prompts are written, in a chat where the user can't write any. */
export function ReadOnlyFooter({ projectId, chatId, rights }: ReadOnlyFooterProps) {
  const t = useText();
  const { promptInputStyle, onPromptInputLayout } = useConversationContext();
  const column = useChatColumn();
  return (
    <Animated.View
      className="absolute"
      style={[FRAME, column, promptInputStyle]}
      pointerEvents="box-none"
      onLayout={onPromptInputLayout}
    >
      {chatId !== undefined && rights.copy && rights.startChats && (
        <ContinueInCopy projectId={projectId} chatId={chatId} />
      )}
      {rights.isArchived && (
        <Text variant="footnote" tone="muted" className="px-4 pb-3 text-center">
          {t("projects.header.archivedBanner")}
        </Text>
      )}
    </Animated.View>
  );
}

function ContinueInCopy({ projectId, chatId }: { projectId: string; chatId: string }) {
  const t = useText();
  const showInPlace = useShowInPlace();
  const copy = useChange(MO.ProjectChatFork, "project.overview.forkChatFailed", ({ forkedChatId }) =>
    showInPlace(projectChatAddress(projectId, { chatId: forkedChatId })),
  );
  return (
    <Button
      className="mb-3 shadow-float"
      label={t("project.overview.continueInCopy")}
      isLoading={copy.isPending}
      onPress={() => copy.mutate({ body: { chatId }, projectId })}
    />
  );
}
