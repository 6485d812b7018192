import { useInfiniteQuery, useQuery, useQueryClient } from "@tanstack/react-query";
import { usePathname, type Href } from "expo-router";
import { useEffect, useRef, useState, type RefObject } from "react";
import { View, type FlatList } from "react-native";

import { useWithChanges } from "@/api/chat-changes";
import { trimChatHistory } from "@/api/chat-history";
import { QOI } from "@/api/paged-queries";
import { QO } from "@/api/queries";
import { useCountNewChatForMagic } from "@/chat/count-new-chat";
import { PagedList } from "@/design/lists/paged-list";
import { isDrawerIdle, useDrawer } from "@/design/panels/drawer-state";
import { useText } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";
import { analytics } from "@/utils/analytics";

import { DrawerChatItem } from "./chat-row";
import { DrawerFooter, DrawerTopBar } from "./drawer-bars";
import { DrawerListHeader } from "./drawer-list-header";
import { EDGE_SCRIM_FADE } from "./edge-scrim";
import { useDrawerListActions } from "./list-actions";
import { recentChats } from "./recent-chats";
import { useRefreshChats } from "./refresh-chats";

type DrawerContentProps = {
  /** Replaces the open screen. */
  onNavigate: (address: Href) => void;
  /** Opens a screen above the open one. */
  onOpenModal: (address: Href) => void;
};

/**
 * Shortens the chat history to its beginning while nobody sees it. A view of its own, or each change of screen would
 * draw the whole drawer anew.
 */
function HistoryTrimmer({ list }: { list: RefObject<FlatList | null> }) {
  const client = useQueryClient();
  const isIdle = useDrawer(isDrawerIdle);
  // That screen shows the same list, which would shrink beneath the finger.
  const isUnseen = usePathname() !== "/chats" && isIdle;
  useEffect(() => {
    if (isUnseen && trimChatHistory(client)) list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [isUnseen, client, list]);
  return null;
}

/** What the open drawer shows: the chats, and the ways to projects, vault, folders and settings. */
export function DrawerContent({ onNavigate, onOpenModal }: DrawerContentProps) {
  const t = useText();
  const { data: pinned = [] } = useQuery(useWithChanges(QO.PinnedChats));
  const { data: folders = [] } = useQuery(useWithChanges(QO.ChatFolders));
  const history = useInfiniteQuery(useWithChanges(QOI.ChatHistory));
  const isOpen = useDrawer((drawer) => drawer.isOpen);
  const countNewChat = useCountNewChatForMagic();
  const refreshing = useRefreshChats();
  const [headerHeight, setHeaderHeight] = useState(0);
  const [footerHeight, setFooterHeight] = useState(0);

  const list = useRef<FlatList>(null);

  const startNewChat = () => onNavigate({ pathname: "/", params: { newChat: randomUUID() } });
  const { openChatMenu, overlays } = useDrawerListActions({ onDeleteCurrentChat: startNewChat });

  function openChat(chatId: string) {
    analytics.track({ name: "previous_chat_link" });
    onNavigate({ pathname: "/", params: { chatId } });
  }

  return (
    <View className="flex-1 pl-safe">
      <HistoryTrimmer list={list} />
      <DrawerTopBar
        onHeight={setHeaderHeight}
        height={headerHeight}
        onSearch={() => {
          analytics.track({ name: "view_history" });
          onNavigate("/chats");
        }}
      />
      {headerHeight > 0 && footerHeight > 0 && (
        <PagedList
          ref={list}
          query={history}
          items={recentChats({ history: history.data?.pages ?? [], pinned, folders })}
          failure={t("drawer.chats.loadFailed")}
          empty={null}
          isInSight={isOpen}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => (
            <DrawerChatItem chat={item} isPinned={false} onOpen={openChat} onLongPress={openChatMenu} />
          )}
          // Otherwise a browser scrolls on a sideways drag, and the drawer can't be dragged shut.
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
          contentContainerStyle={{
            paddingTop: headerHeight + EDGE_SCRIM_FADE,
            paddingBottom: footerHeight + EDGE_SCRIM_FADE,
          }}
          showsVerticalScrollIndicator={false}
          progressViewOffset={headerHeight}
          {...refreshing}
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
