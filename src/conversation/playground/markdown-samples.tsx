/*
 * Draws the sample answer twice in one scroll view: first in the default look with two citations
 * for its `cite:` links, then compact and muted without citations.
 */
import { ScrollView, View } from "react-native";

import { ChatMarkdown } from "@/markdown/chat-markdown";

import { SAMPLE_ANSWER } from "./sample-text";

export function MarkdownSamples() {
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="gap-8 p-4">
      <ChatMarkdown citations={[{ url: "https://example.org/1" }, { url: "https://example.org/2" }]}>
        {SAMPLE_ANSWER}
      </ChatMarkdown>
      <View className="h-px bg-border" />
      <ChatMarkdown size="compact" tone="muted">
        {SAMPLE_ANSWER}
      </ChatMarkdown>
    </ScrollView>
  );
}
