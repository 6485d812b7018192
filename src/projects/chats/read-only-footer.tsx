/*
 * Stacks up to three parts at the place of the composer: a button that continues the chat in a
 * copy, the unsent prompt, and the reason why the user can't write. Each part has its own
 * condition, so the footer can also be empty. The rights come from the caller and the unsent text
 * from the chat's input. The footer takes its style from the conversation context and reports its
 * layout back to it.
 */
import Copy from "lucide-react-native/icons/copy";
import { ScrollView, View } from "react-native";
import Animated from "react-native-reanimated";

import { useChatColumn } from "@/answer-content/chat-column";
import { MO } from "@/api/mutations";
import { useChatInput } from "@/chat/store/chat-provider";
import { useConversationContext } from "@/conversation/conversation-context";
import { Button } from "@/design/controls/button";
import { IconButton } from "@/design/controls/icon-button";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { Text } from "@/design/text/text";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";
import { copyMessage } from "@/utils/copy-message";

import { projectChatAddress, useReplaceScreen } from "../addresses";
import type { useChatRights } from "./use-chat-rights";

const FRAME = { paddingHorizontal: COMPOSER.marginX };

type ReadOnlyFooterProps = {
  projectId: string;
  /**
   * Without an id there is no chat to copy, and the button is left out.
   */
  chatId: string | undefined;
  /**
   * `readOnlyReason` is the key of a text, not the text itself. It is undefined while the
   * permissions aren't known, unless the project is archived or access is lost.
   */
  rights: ReturnType<typeof useChatRights>;
};

/** Shown instead of the composer in a chat where the user can't write. */
export function ReadOnlyFooter({ projectId, chatId, rights }: ReadOnlyFooterProps) {
  const t = useText();
  const { promptInputStyle, onPromptInputLayout } = useConversationContext();
  const column = useChatColumn();
  // Trimmed, so that an input of nothing but spaces or line breaks shows no box. The copied text
  // lacks the outer blanks too.
  const unsent = useChatInput().trim();
  return (
    <Animated.View
      className="absolute"
      style={[FRAME, column, promptInputStyle]}
      pointerEvents="box-none"
      onLayout={onPromptInputLayout}
    >
      {chatId !== undefined && rights.copy && <ContinueInCopy projectId={projectId} chatId={chatId} />}
      {unsent !== "" && <UnsentText text={unsent} />}
      {rights.readOnlyReason && (
        <Text variant="footnote" tone="muted" className="px-4 pb-3 text-center">
          {t(rights.readOnlyReason)}
        </Text>
      )}
    </Animated.View>
  );
}

/** A prompt that the user had begun before losing the right to write here. It can still be copied. */
function UnsentText({ text }: { text: string }) {
  const t = useText();
  return (
    <View className="mb-3 flex-row items-start bg-card shadow-float" style={{ borderRadius: COMPOSER.radius }}>
      <ScrollView className="max-h-40 flex-1" contentContainerClassName="py-4 pl-5" overScrollMode="never">
        <Text variant="body" tone="default" selectable>
          {text}
        </Text>
      </ScrollView>
      <IconButton
        variant="quiet"
        icon={Copy}
        label={t("common.copy")}
        className="m-2"
        onPress={() => copyMessage(text)}
      />
    </View>
  );
}

function ContinueInCopy({ projectId, chatId }: { projectId: string; chatId: string }) {
  const t = useText();
  const replaceScreen = useReplaceScreen();
  // The answer names the new chat, which takes the place of this screen. If the user has moved on
  // before it arrives, the copy opens above the screen they are on.
  const copy = useMutationWithAlert(MO.ProjectChatFork, "project.overview.forkChatFailed", ({ forkedChatId }) =>
    replaceScreen(projectChatAddress(projectId, { chatId: forkedChatId })),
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
