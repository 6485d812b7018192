import { useLocalSearchParams } from "expo-router";
import { View } from "react-native";

import { HistoricalChat } from "./historical-chat";
import { MainHeader } from "./main-header";
import { ZephalChat } from "./zephal-chat";

/** The project with one of its stored chats, or a fresh id for a new one. */
type ProjectChatRouteParams = { id: string; chatId?: string; newChat?: string };

export function ProjectChatScreen() {
  const { id, chatId, newChat = "new-chat" } = useLocalSearchParams<ProjectChatRouteParams>();
  return (
    <View className="flex-1 bg-background">
      {chatId ? <HistoricalChat id={chatId} projectId={id} /> : <ZephalChat key={newChat} projectId={id} />}
      <MainHeader chatId={chatId} projectId={id} />
    </View>
  );
}
