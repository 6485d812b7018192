/*
 * Lets the user find a chat and hands the choice to the caller as an id with a label. The typed
 * text goes to the chat search, which gives back the chats to show and the request behind them,
 * and the paged list draws a row for each chat. A press is only reported through `onPick`: keeping
 * the reference and closing the picker are the caller's part.
 */
import MessageSquare from "lucide-react-native/icons/message-square";
import { useState } from "react";
import { View } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { truncateChatLabel, type ChatRef } from "@/chat/refs/chat-refs";
import { useChatSearch } from "@/chat/search/chat-search";
import { SearchField } from "@/design/controls/search-field";
import { ListRow } from "@/design/lists/list-row";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList } from "@/design/lists/paged-list";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

type ChatRefPickerProps = {
  onPick: (chatRef: ChatRef) => void;
};

function ChatRow({ chat, onPick }: ChatRefPickerProps & { chat: ChatHistoryItem }) {
  const t = useText();
  // `||` rather than `??`, because an empty title has to bring in the fallback too. The fallback
  // also becomes the label of the picked reference, so that label isn't empty for a chat without a
  // title.
  const title = chat.title || t("chat.refSheet.untitled");
  return (
    <ListRow
      icon={<Icon icon={MessageSquare} className="size-4.5 text-muted-foreground" />}
      title={title}
      aria-label={t("chat.refSheet.reference", { title })}
      onPress={() => onPick({ id: chat.id, label: title })}
    />
  );
}

/** Lists the recent chats, and searches all chats. */
export function ChatRefPicker({ onPick }: ChatRefPickerProps) {
  const t = useText();
  const [query, setQuery] = useState("");
  const { chats, query: request } = useChatSearch(query);
  // Only chooses the wording of an empty list. Blanks alone count as no search, so they lead to
  // the text for no chats and not to one that quotes an empty query.
  const searchText = query.trim();

  return (
    <View className="flex-1 gap-3">
      <Text variant="body" weight="semibold" tone="default" role="heading" className="px-5">
        {t("chat.refSheet.title")}
      </Text>
      <SearchField
        placeholder={t("chat.refSheet.searchChats")}
        value={query}
        onChangeText={setQuery}
        className="mx-5"
      />
      <PagedList
        query={request}
        items={chats}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <ChatRow chat={item} onPick={onPick} />}
        empty={
          <ListEmpty
            className="pt-0"
            description={
              searchText
                ? t("chat.refSheet.noMatches", { query: truncateChatLabel(searchText) })
                : t("chat.refSheet.noChats")
            }
          />
        }
        placeholderClassName="pt-0"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="pb-safe-offset-4"
      />
    </View>
  );
}
