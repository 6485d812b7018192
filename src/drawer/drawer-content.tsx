import { useQuery } from "@tanstack/react-query";
import type { Href } from "expo-router";
import { useEffect, useState } from "react";
import { FlatList, RefreshControl, View } from "react-native";

import { QO } from "@/api/queries";
import { useCountNewChatForMagic } from "@/chat/count-new-chat";
import { useDrawer } from "@/design/panels/drawer-state";
import { randomUUID } from "@/platform/random-uuid";
import { analytics } from "@/utils/analytics";

import { useChatPages } from "./chat-pages";
import { DrawerChatItem } from "./chat-row";
import { DrawerFooter, DrawerTopBar } from "./drawer-bars";
import { DrawerListHeader } from "./drawer-list-header";
import { EDGE_SCRIM_FADE } from "./edge-scrim";
import { useDrawerListActions } from "./list-actions";
import { LoadingMore } from "./loading-more";
import { recentChats } from "./recent-chats";

type DrawerContentProps = {
  /** Shows the address in the place of the open screen. */
  onNavigate: (address: Href) => void;
  /** Shows the address above the open screen. */
  onOpenModal: (address: Href) => void;
};

/** The way from anywhere to the chats and all else that the user keeps. */
export function DrawerContent({ onNavigate, onOpenModal }: DrawerContentProps) {
  const { data: pinned = [] } = useQuery(QO.PinnedChats);
  const { data: folders = [] } = useQuery(QO.ChatFolders);
  const chats = useChatPages();
  const { recents, isStuck } = recentChats({ history: chats.pages, pinned, folders });
  const isOpen = useDrawer((drawer) => drawer.isOpen);
  const countNewChat = useCountNewChatForMagic();
  const [headerHeight, setHeaderHeight] = useState(0);
  const [footerHeight, setFooterHeight] = useState(0);

  const startNewChat = () => onNavigate({ pathname: "/", params: { newChat: randomUUID() } });
  const { openChatMenu, overlays } = useDrawerListActions({ onDeleteCurrentChat: startNewChat });

  function openChat(chatId: string) {
    analytics.track({ name: "previous_chat_link" });
    onNavigate({ pathname: "/", params: { chatId } });
  }

  useEffect(() => {
    if (isOpen && isStuck && chats.canLoadMore) chats.loadMore();
  });

  return (
    <View className="flex-1 pl-safe">
      <DrawerTopBar
        onHeight={setHeaderHeight}
        height={headerHeight}
        onSearch={() => {
          analytics.track({ name: "view_history" });
          onNavigate("/chats");
        }}
      />
      {headerHeight > 0 && footerHeight > 0 && (
        <FlatList
          data={recents}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => (
            <DrawerChatItem chat={item} folderId={null} isPinned={false} onOpen={openChat} onLongPress={openChatMenu} />
          )}
          // A browser would take a sideways drag, which belongs to the drawer.
          className="flex-1 web:touch-pan-y"
          ListHeaderComponent={
            <DrawerListHeader
              pinned={pinned}
              hasFolders={folders.length > 0}
              onNavigate={onNavigate}
              onOpenChat={openChat}
              onLongPressChat={openChatMenu}
            />
          }
          ListFooterComponent={chats.isLoadingMore ? LoadingMore : null}
          contentContainerStyle={{
            paddingTop: headerHeight + EDGE_SCRIM_FADE,
            paddingBottom: footerHeight + EDGE_SCRIM_FADE,
          }}
          showsVerticalScrollIndicator={false}
          onEndReachedThreshold={0.5}
          onEndReached={chats.loadMore}
          refreshControl={
            <RefreshControl
              refreshing={chats.isRefreshing}
              onRefresh={() => void chats.refresh()}
              progressViewOffset={headerHeight}
            />
          }
        />
      )}
      <DrawerFooter
        onHeight={setFooterHeight}
        height={footerHeight}
        onAccount={() => onOpenModal("/(settings)/settings")}
        onNewChat={() => {
          countNewChat();
          startNewChat();
        }}
      />
      {overlays}
    </View>
  );
}
