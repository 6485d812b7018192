/*
 * Lists web sources as links, each with its icon, title and domain. The rows are built once and
 * then either returned bare or put into a sliding window that can follow new ones.
 */
import { Pressable, View } from "react-native";

import { Favicon } from "@/answer-content/sources/favicon";
import { getDomain, openSource } from "@/answer-content/sources/web-source";
import type { SourceLink } from "@/chat/parts/message-part";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

/**
 * `isSearching` has an effect only without `plain`, because it is passed on to the sliding window
 * alone.
 */
type SourcesListProps = {
  sources: readonly SourceLink[];
  /** More may come. */
  isSearching?: boolean;
  /** At its full height, for a place that scrolls itself. */
  plain?: boolean;
};

/**
 * A source with an empty title shows its domain in both places, and the spoken label uses it twice
 * as well.
 */
function SourceRow({ url, title }: SourceLink) {
  const t = useText();
  const domain = getDomain(url);
  return (
    <Pressable
      role="link"
      aria-label={t("chat.assistant.sourceLabel", { title: title || domain, domain })}
      accessibilityHint={t("chat.assistant.opensInBrowser")}
      className="flex-row items-center gap-2 py-1.5 active:opacity-60"
      onPress={() => void openSource(url)}
    >
      <Favicon url={url} size={14} />
      <Text variant="caption" tone="default" numberOfLines={1} className="flex-1">
        {title || domain}
      </Text>
      <Text variant="caption-2" tone="muted" numberOfLines={1} className="max-w-2/5">
        {domain}
      </Text>
    </Pressable>
  );
}

/** The pages that a web search has found. */
export function SourcesList({ sources, isSearching = false, plain = false }: SourcesListProps) {
  // The index is part of the key because a url may occur twice, and React needs distinct keys
  // among siblings.
  const rows = (
    <View className="gap-px">
      {sources.map((source, index) => (
        <SourceRow key={`${source.url} ${index}`} {...source} />
      ))}
    </View>
  );
  return plain ? rows : <SlidingWindow follow={isSearching}>{rows}</SlidingWindow>;
}
