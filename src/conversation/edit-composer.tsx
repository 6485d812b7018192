import ArrowUp from "lucide-react-native/icons/arrow-up";
import X from "lucide-react-native/icons/x";
import { useEffect, useRef } from "react";
import { useWindowDimensions, View, type TextInput as NativeTextInput } from "react-native";

import { ImageAttachments } from "@/answer-content/images/image-attachments";
import { isZephalFileAttachment, isZephalImageAttachment, type ChatAttachment } from "@/api/attachments";
import { serializeChatRef, type ChatRef } from "@/chat/refs/chat-refs";
import { useChatGeneration, useChatSession, useEditing, useSetEditing } from "@/chat/store/chat-provider";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { IconButton } from "@/design/controls/icon-button";
import { TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { useSelectedModel } from "@/models/catalogue";
import { focusAtEnd } from "@/platform/interaction/focus-at-end";
import { hapticTap } from "@/utils/haptics";

import { FileAttachments } from "./file-attachments";

const MIN_FIELD_HEIGHT = 66;
const MAX_FIELD_HEIGHT = 240;
/** Taken by the header, the keyboard, and the editor's own pictures and buttons. */
const HEIGHT_AROUND_FIELD = 526;

/** On small phones a long text scrolls in fewer lines, so that the buttons below it stay above the keyboard. */
const maxFieldHeight = (windowHeight: number) =>
  Math.max(MIN_FIELD_HEIGHT, Math.min(MAX_FIELD_HEIGHT, windowHeight - HEIGHT_AROUND_FIELD));

type EditComposerProps = {
  message: ThreadMessage;
  /** The chats that the prompt refers to. They can't be edited. */
  refs: readonly ChatRef[];
  /** The prompt without its references. */
  text: string;
};

/** Replaces a sent prompt while it is edited. */
export function EditComposer({ message, refs, text }: EditComposerProps) {
  const t = useText();
  const { height } = useWindowDimensions();
  const chat = useChatSession();
  const setEditing = useSetEditing();
  const isGenerating = useChatGeneration();
  const model = useSelectedModel();
  const editing = useEditing();
  const edited = editing?.text ?? text;
  const attachments = editing?.attachments ?? message.attachments ?? [];
  const trimmed = edited.trim();
  const isEmpty = trimmed === "" && attachments.length === 0;
  const field = useRef<NativeTextInput>(null);
  useEffect(() => focusAtEnd(field.current), []);

  const close = () => setEditing(null);
  const change = (changes: { text?: string; attachments?: ChatAttachment[] }) =>
    setEditing({ ...editing, messageId: message.id, ...changes });
  const files = attachments.filter(isZephalFileAttachment).map(({ id, fileName = "" }) => ({ id, fileName }));
  const remove = (id: string) => change({ attachments: attachments.filter((attachment) => attachment.id !== id) });

  function send() {
    hapticTap();
    close();
    chat.edit(message, [...refs.map(serializeChatRef), trimmed].join(" "), attachments);
  }

  return (
    <View className="mb-2 w-full gap-2 rounded-3xl bg-muted p-3">
      <ImageAttachments images={attachments.filter(isZephalImageAttachment)} variant="sent" onRemove={remove} />
      <FileAttachments files={files} variant="edited" onRemove={remove} />
      <TextInput
        ref={field}
        multiline
        value={edited}
        onChangeText={(next) => change({ text: next })}
        aria-label={t("common.edit")}
        style={{ maxHeight: maxFieldHeight(height) }}
        className="px-1.5 py-1 web:field-sizing-content web:resize-none"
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
          disabled={isEmpty || isGenerating || model === undefined}
          onPress={send}
        />
      </View>
    </View>
  );
}
