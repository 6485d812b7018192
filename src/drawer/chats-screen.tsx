import { router } from "expo-router";
import Search from "lucide-react-native/icons/search";
import { memo, useState } from "react";
import { FlatList, Pressable, View } from "react-native";

import type { ChatHistoryItem } from "@/api/records";
import { useChatSearch, type ChatSearch } from "@/chat/search/chat-search";
import { useDrawer } from "@/design/panels/drawer-state";
import { humanizeTimestamp } from "@/conversation/humanize-timestamp";
import { SearchField } from "@/design/controls/search-field";
import { backToChat } from "@/design/header/back-to-chat";
import { BackToChatButton } from "@/design/header/back-to-chat-button";
import { ListEmpty, ListError, ListLoading } from "@/design/lists/list-states";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

import { useChatPages } from "./chat-pages";
import { DRAWER_ROW } from "./drawer-row";
import { LoadingMore } from "./loading-more";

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
  const search = useChatSearch(text);
  const history = useChatPages();
  return (
    <View className="flex-1 bg-background px-safe">
      <BackToChatButton onBack={backToDrawer} />
      <SearchField
        className="mx-4 mt-1 mb-2"
        placeholder={t("drawer.chats.search")}
        value={text}
        onChangeText={setText}
      />
      {search.chats.length > 0 ? (
        <FlatList
          className="flex-1"
          data={search.chats}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <ChatSearchRow chat={item} />}
          ListFooterComponent={search.isAmongLoaded && history.isLoadingMore ? LoadingMore : null}
          contentContainerClassName="pb-safe-offset-4"
          keyboardDismissMode="on-drag"
          keyboardShouldPersistTaps="handled"
          onEndReachedThreshold={0.5}
          onEndReached={search.isAmongLoaded ? history.loadMore : undefined}
        />
      ) : (
        <Placeholder search={search} isFiltered={text !== ""} />
      )}
    </View>
  );
}

/** In the place of rows. */
function Placeholder({ search, isFiltered }: { search: ChatSearch; isFiltered: boolean }) {
  const t = useText();
  if (search.isBusy) return <ListLoading />;
  if (search.failure) return <ListError message={t("drawer.chats.loadFailed")} onRetry={search.retry} />;
  return <ListEmpty icon={Search} description={isFiltered ? t("drawer.chats.noMatches") : t("drawer.chats.empty")} />;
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
