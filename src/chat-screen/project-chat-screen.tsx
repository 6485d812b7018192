/*
 * Shows one chat of a project below its header. With a chat id in the route it loads the saved
 * chat, otherwise it starts a new one. The rights decide both what the header offers and whether a
 * read-only footer takes the composer's place.
 */
import { useLocalSearchParams } from "expo-router";
import { View } from "react-native";

import { ReadOnlyFooter } from "@/projects/chats/read-only-footer";
import { useChatRights } from "@/projects/chats/use-chat-rights";

import { HistoricalChat } from "./historical-chat";
import { MainHeader } from "./main-header";
import { ZephalChat } from "./zephal-chat";

/** The project with one of its saved chats, or a fresh id for a new one. */
type ProjectChatRouteParams = { id: string; chatId?: string; newChat?: string };

export function ProjectChatScreen() {
  // The fallback is a constant, so the key stays the same between renders.
  const { id, chatId, newChat = "new-chat" } = useLocalSearchParams<ProjectChatRouteParams>();
  const rights = useChatRights(id, chatId);
  const chat = {
    projectId: id,
    readOnlyFooter: rights.write ? undefined : <ReadOnlyFooter projectId={id} chatId={chatId} rights={rights} />,
  };
  return (
    <View className="flex-1 bg-background">
      {chatId ? <HistoricalChat id={chatId} {...chat} /> : <ZephalChat key={newChat} {...chat} />}
      <MainHeader chatId={chatId} projectId={id} rights={rights} />
    </View>
  );
}
