import { useLocalSearchParams } from "expo-router";
import { useEffect } from "react";
import { View } from "react-native";

import { focusComposer } from "@/chat/composer/composer-focus";
import { useWelcomeHost } from "@/shell/welcome/welcome-state";
import { LaunchCard } from "@/shell/welcome/launch-card";
import { useIsSplashDone } from "@/utils/splash-state";

import { HistoricalChat } from "./historical-chat";
import { MainHeader } from "./main-header";
import { ZephalChat } from "./zephal-chat";

/** A saved chat, or a fresh id for a new one. */
type ChatRouteParams = { chatId?: string; newChat?: string };

/** The keyboard opens by itself only on the first new chat after the start. */
let hasFocusedComposer = false;

export function ChatScreen() {
  const { chatId, newChat = "new-chat" } = useLocalSearchParams<ChatRouteParams>();
  const isSplashDone = useIsSplashDone();
  const welcomeHost = useWelcomeHost();

  useEffect(() => {
    if (hasFocusedComposer || chatId || !isSplashDone || welcomeHost) return;
    hasFocusedComposer = true;
    focusComposer();
  }, [chatId, isSplashDone, welcomeHost]);

  return (
    <View className="flex-1 bg-background">
      {chatId ? <HistoricalChat id={chatId} /> : <ZephalChat key={newChat} />}
      <MainHeader chatId={chatId} />
      {welcomeHost === "home" && isSplashDone && <LaunchCard />}
    </View>
  );
}
