/*
 * Shows an answer's sources as a small button of overlapping site icons, and holds the store that
 * carries them to the sheet. A press records the event, puts this answer's sources in the store
 * and then navigates to the sheet's route, which takes no parameters.
 */
import { router } from "expo-router";
import { Pressable, View } from "react-native";

import type { SourceLink } from "@/chat/parts/message-part";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";
import { accountStore } from "@/utils/stores";

import { Favicon } from "./favicon";

/** What the sources sheet shows: the sources of the answer whose button was pressed last. */
export const useSourcesStore = accountStore<{ sources: readonly SourceLink[] }>()(() => ({ sources: [] }));

const SHOWN_ICONS = 3;

/** Opens the list of an answer's sources. */
export function SourcesButton({ sources }: { sources: readonly SourceLink[] }) {
  const t = useText();
  if (sources.length === 0) return null;
  // Five sources give three icons and "+2". With three or fewer the result is zero or negative,
  // and no number is drawn.
  const others = sources.length - SHOWN_ICONS;

  // The store is filled before navigating, so the sheet finds this answer's sources on its first
  // render and not those of an earlier press.
  function showSources() {
    analytics.track({ name: "show_sources" });
    useSourcesStore.setState({ sources });
    router.navigate("/sources");
  }

  return (
    <Pressable
      role="button"
      aria-label={t("composer.sources.openLabel", { count: sources.length })}
      hitSlop={{ top: 8, bottom: 8, left: 4, right: 4 }}
      className="h-8 flex-row items-center gap-1.5 rounded-full px-2 active:bg-muted"
      onPress={showSources}
    >
      <View className="flex-row">
        {sources.slice(0, SHOWN_ICONS).map(({ url }, index) => (
          <View
            key={index}
            className="rounded-md border border-background bg-background"
            style={index > 0 && { marginLeft: -6 }}
          >
            <Favicon url={url} size={18} />
          </View>
        ))}
      </View>
      {others > 0 && (
        <Text variant="footnote" tone="muted" numberOfLines={1} maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}>
          +{others}
        </Text>
      )}
    </Pressable>
  );
}
