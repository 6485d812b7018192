import ArrowUp from "lucide-react-native/icons/arrow-up";
import X from "lucide-react-native/icons/x";
import { useState } from "react";
import { View } from "react-native";

import { serializeChatRef, type ChatRef } from "@/chat/refs/chat-refs";
import { useChatGeneration, useChatSession, useEditing, useSetEditing } from "@/chat/store/chat-provider";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { IconButton } from "@/design/controls/icon-button";
import { TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { useSelectedModel } from "@/models/catalogue";
import { hapticTap } from "@/utils/haptics";

type EditComposerProps = {
  message: ThreadMessage;
  /** They stay as they are. */
  refs: readonly ChatRef[];
  /** The prompt without its references. */
  text: string;
};

/** Takes the place of a prompt while it is edited. */
export function EditComposer({ message, refs, text }: EditComposerProps) {
  const t = useText();
  const chat = useChatSession();
  const setEditing = useSetEditing();
  const isGenerating = useChatGeneration();
  const model = useSelectedModel();
  const edited = useEditing()?.text ?? text;
  const words = edited.trim();
  // Only until the field has the focus: from then on the caret is the user's.
  const [firstCaret, setFirstCaret] = useState<{ start: number; end: number } | undefined>({
    start: edited.length,
    end: edited.length,
  });

  const close = () => setEditing(null);

  function send() {
    hapticTap();
    close();
    chat.edit(message, [...refs.map(serializeChatRef), words].join(" "));
  }

  return (
    <View className="mb-2 w-full gap-2 rounded-3xl bg-muted p-3">
      <TextInput
        multiline
        autoFocus
        value={edited}
        selection={firstCaret}
        onSelectionChange={() => setFirstCaret(undefined)}
        onChangeText={(next) => setEditing({ messageId: message.id, text: next })}
        aria-label={t("common.edit")}
        className="max-h-60 px-1.5 py-1 web:field-sizing-content web:resize-none"
      />
      <View className="flex-row items-center justify-end gap-2">
        <IconButton
          icon={X}
          variant="secondary"
          size="sm"
          label={t("composer.message.cancelEdit")}
          className="bg-background"
          onPress={close}
        />
        <IconButton
          icon={ArrowUp}
          size="sm"
          label={t("composer.message.sendEditedMessage")}
          disabled={words === "" || isGenerating || model === undefined}
          onPress={send}
        />
      </View>
    </View>
  );
}
