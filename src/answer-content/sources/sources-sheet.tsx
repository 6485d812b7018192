/*
 * Lists the sources of the answer whose button was pressed last, as rows that open their page. The
 * list comes from the store that the sources button fills before it navigates here, so the sheet
 * needs no props.
 */
import { Pressable, View } from "react-native";

import type { SourceLink } from "@/chat/parts/message-part";
import { SheetGrabber } from "@/design/dialogs/sheet-grabber";
import { SheetScrollView } from "@/design/lists/sheet-scroll-view";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { Favicon } from "./favicon";
import { useSourcesStore } from "./sources-button";
import { getDomain, openSource } from "./web-source";

/**
 * The first row has no line above it; each later one draws the border that parts it from the row
 * before.
 */
function SourceRow({ source, isFirst }: { source: SourceLink; isFirst: boolean }) {
  const t = useText();
  const domain = getDomain(source.url);
  // An empty title falls back to the domain as well as an absent one, so the row always has a
  // label. The domain then appears twice, beside the icon and as the title.
  const title = source.title || domain;
  return (
    <Pressable
      role="link"
      aria-label={title}
      accessibilityHint={t("composer.sources.opensInBrowser")}
      className={cn("gap-1 py-3.5 active:opacity-60", !isFirst && "border-t border-border/60")}
      onPress={() => void openSource(source.url)}
    >
      <View className="flex-row items-center gap-2">
        <Favicon url={source.url} size={20} />
        <Text variant="subhead" tone="muted" numberOfLines={1} className="shrink">
          {domain}
        </Text>
      </View>
      <Text variant="body" tone="default" numberOfLines={2}>
        {title}
      </Text>
      {Boolean(source.description) && (
        <Text variant="subhead" tone="muted" numberOfLines={2}>
          {source.description}
        </Text>
      )}
    </Pressable>
  );
}

export function SourcesSheet() {
  const t = useText();
  // The sheet renders again when the stored list is replaced. An answer may name the same address
  // twice, so the row keys join the address with its index to stay distinct.
  const sources = useSourcesStore((state) => state.sources);
  return (
    <View className="flex-1 bg-card">
      <SheetGrabber />
      <Text role="heading" variant="subhead" weight="semibold" tone="muted" className="px-4 pt-1 pb-2">
        {t("composer.sources.title")}
      </Text>
      <SheetScrollView label={t("app.titles.sources")} contentContainerClassName="px-4 pb-safe-offset-4">
        {sources.map((source, index) => (
          <SourceRow key={`${source.url} ${index}`} source={source} isFirst={index === 0} />
        ))}
      </SheetScrollView>
    </View>
  );
}
