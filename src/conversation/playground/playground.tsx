/*
 * Chooses by the query what to show once the fonts are ready: the timing run, the markdown samples
 * or a fake conversation. `bench` is looked at first and wins over `messages`; without either, the
 * samples appear.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { useFontsReady } from "@/platform/drawing/fonts";

import { ask, createFakeChat, longAnswer } from "./fake-chat";
import { MarkdownSamples } from "./markdown-samples";
import { SampleConversation } from "./sample-conversation";
import { StreamBench } from "./stream-bench";

function ChatSample({ messageCount, loadingMs }: { messageCount: number; loadingMs: number }) {
  // The initializer runs once per mount, so redraws keep the chat, and so does a later change of
  // the counts.
  const [chat] = useState(() => {
    const created = createFakeChat(messageCount, loadingMs);
    // Lets a console stream into the chat on screen: `playground.ask(playground.chat, "Hi",
    // playground.longAnswer(2000))`.
    Object.assign(globalThis, { playground: { chat: created, ask, longAnswer } });
    return created;
  });
  return <SampleConversation chat={chat} />;
}

/** Shows conversations without a server: "?messages=40", also with "&loads=2000", or "?bench" for `StreamBench`. */
export function Playground() {
  const {
    messages,
    loads = "0",
    bench,
  } = useLocalSearchParams<{ messages?: string; loads?: string; bench?: string }>();
  const isReady = useFontsReady();
  if (!isReady) return null;
  if (bench !== undefined) return <StreamBench />;
  return (
    <SafeAreaProvider>
      {messages === undefined ? (
        <MarkdownSamples />
      ) : (
        <ChatSample messageCount={Number(messages)} loadingMs={Number(loads)} />
      )}
    </SafeAreaProvider>
  );
}
