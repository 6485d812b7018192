import { router } from "expo-router";
import Search from "lucide-react-native/icons/search";
import { memo, useEffect, useRef, useState } from "react";
import { View, type TextInput } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { useChatSearch } from "@/chat/search/chat-search";
import { SearchField } from "@/design/controls/search-field";
import { backToChat, BackToChatButton } from "@/design/header/back-to-chat";
import { ListRow } from "@/design/lists/list-row";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList } from "@/design/lists/paged-list";
import { isDrawerIdle, useDrawer } from "@/design/panels/drawer-state";
import { useText } from "@/i18n";
import { humanizeTimestamp } from "@/i18n/humanize-timestamp";
import { CLOSE_KEYBOARD_ON_DRAG } from "@/platform/interaction/drag-keyboard";
import { analytics } from "@/utils/analytics";
import { useNow } from "@/utils/clock";

import { useRefreshChats } from "./refresh-chats";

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
  const refreshing = useRefreshChats();
  const field = useRef<TextInput>(null);
  /** The drawer is still open when its search button leads here: then the field takes the focus. */
  const [focusesSearch] = useState(() => useDrawer.getState().isOpen);
  const isUncovered = useDrawer(isDrawerIdle);
  useEffect(() => {
    if (focusesSearch && isUncovered) field.current?.focus();
  }, [focusesSearch, isUncovered]);
  return (
    <View className="flex-1 bg-background">
      <BackToChatButton onBack={backToDrawer} />
      <SearchField
        ref={field}
        className="mx-5 mt-1 mb-2"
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
        {...CLOSE_KEYBOARD_ON_DRAG}
        {...(text === "" && refreshing)}
      />
    </View>
  );
}

const ChatSearchRow = memo(function ChatSearchRow({ chat: { id, title, updatedAt } }: { chat: ChatHistoryItem }) {
  const t = useText();
  const now = useNow();
  return (
    <ListRow
      title={title || t("drawer.chats.untitled")}
      trailing={humanizeTimestamp(updatedAt, t, now)}
      onPress={() => openChat(id)}
    />
  );
});
