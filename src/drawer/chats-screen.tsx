import { router } from "expo-router";
import Search from "lucide-react-native/icons/search";
import { memo, useState } from "react";
import { Pressable, View } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { useChatSearch } from "@/chat/search/chat-search";
import { useDrawer } from "@/design/panels/drawer-state";
import { humanizeTimestamp } from "@/conversation/humanize-timestamp";
import { SearchField } from "@/design/controls/search-field";
import { backToChat } from "@/design/header/back-to-chat";
import { BackToChatButton } from "@/design/header/back-to-chat-button";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList } from "@/design/lists/paged-list";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

import { DRAWER_ROW } from "./drawer-row";

function backToDrawer() {
  backToChat();
  useDrawer.getState().openDrawer();
}

function openChat(chatId: string) {
  analytics.track({ name: "previous_chat_link" });
  useDrawer.getState().closeDrawer();
  router.replace({ pathname: "/", params: { chatId } });
}

/** All chats, and a search for one. */
export function ChatsScreen() {
  const t = useText();
  const [text, setText] = useState("");
  const { chats, query } = useChatSearch(text);
  return (
    <View className="flex-1 bg-background px-safe">
      <BackToChatButton onBack={backToDrawer} />
      <SearchField
        className="mx-4 mt-1 mb-2"
        placeholder={t("drawer.chats.search")}
        value={text}
        onChangeText={setText}
      />
      <PagedList
        className="flex-1"
        query={query}
        items={chats}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <ChatSearchRow chat={item} />}
        failure={t("drawer.chats.loadFailed")}
        empty={
          <ListEmpty icon={Search} description={text === "" ? t("drawer.chats.empty") : t("drawer.chats.noMatches")} />
        }
        contentContainerClassName="pb-safe-offset-4"
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
      />
    </View>
  );
}

const ChatSearchRow = memo(function ChatSearchRow({ chat: { id, title, updatedAt } }: { chat: ChatHistoryItem }) {
  const t = useText();
  return (
    <Pressable role="button" className={cn(DRAWER_ROW, "gap-3 px-4 active:bg-accent")} onPress={() => openChat(id)}>
      <Text variant="body" tone="default" numberOfLines={1} className="flex-1">
        {title || t("drawer.chats.untitled")}
      </Text>
      <Text variant="footnote" tone="muted" className="shrink-0">
        {humanizeTimestamp(updatedAt, t)}
      </Text>
    </Pressable>
  );
});
