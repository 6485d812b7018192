/*
 * Draws the advertisement under an answer and reports to the ad tracking whether it can be seen
 * and when it is pressed. Its place on the screen is measured at intervals through the outer view,
 * and the result is passed to the tracking hook. That hook supplies the ref, layout handler and
 * click handler for the pressable card inside.
 */
import { Image } from "expo-image";
import { useRef } from "react";
import { Pressable, View } from "react-native";

import type { AdRecord } from "@/api/records";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { useAdTracking } from "@/platform/kits/ad-tracking";
import { openLink } from "@/platform/links/open-link";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { useLoadAttempt } from "@/utils/use-load-attempt";

import { useScreenPlace, visibleShare } from "../screen-place";

/**
 * Defined outside the component so that it stays the same function between renders; useScreenPlace
 * restarts its timer whenever the function changes. In a window 800 high the uncovered band runs
 * from 64 to 736, so an ad 200 high with its top at 636 shows 100 of 200 and just counts.
 */
const isHalfSeen = (top: number, height: number, windowHeight: number) =>
  visibleShare(top, height, windowHeight) >= 0.5;

const trackClick = () => analytics.track({ name: "chat_sponsored_card_link_external" });

/** The advertisement below a finished answer. */
export function SponsoredAd({ ad }: { ad: AdRecord }) {
  const t = useText();
  const { adText, brandImage, brandName, campaignId, clickUrl, favicon, title, url } = ad;
  const { attempt, isMissing, settle } = useLoadAttempt();
  // Measuring needs a ref of its own, since the pressable's ref belongs to the ad tracking.
  const box = useRef<View>(null);
  // Until the first measurement arrives the place is undefined, which counts as not viewable.
  const isViewable = useScreenPlace(box, isHalfSeen) ?? false;
  const { viewRef, onLayout, handleClick } = useAdTracking({ ad, isViewable, onClick: trackClick });
  // An empty clickUrl falls back to url. When both are empty, the card is disabled and loses its
  // link role.
  const link = clickUrl || url;

  // The click is reported before the link opens, and opening isn't awaited.
  function open(address: string) {
    handleClick();
    void openLink(address);
  }

  return (
    <View ref={box} className="mt-4">
      <Pressable
        ref={viewRef}
        role={link ? "link" : undefined}
        disabled={!link}
        className="gap-3 rounded-2xl border border-border bg-card p-3 active:bg-muted"
        onLayout={onLayout}
        onPress={link ? () => open(link) : undefined}
      >
        <View className="flex-row items-center gap-2">
          {Boolean(favicon) && (
            <Image
              source={favicon}
              accessible={false}
              aria-hidden
              contentFit="contain"
              style={{ width: 20, height: 20, borderRadius: 5 }}
            />
          )}
          <Text variant="footnote" weight="semibold" tone="default" numberOfLines={1} className="flex-1">
            {brandName}
          </Text>
          <View className="rounded-md bg-muted px-1.5 py-0.5">
            <Text variant="caption-2" tone="muted" maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}>
              {t("chat.assistant.sponsored")}
            </Text>
          </View>
        </View>
        <View className="flex-row items-center gap-3">
          {typeof brandImage === "string" && brandImage !== "" && !isMissing && (
            <View className="size-24 overflow-hidden rounded-xl bg-muted">
              <Image
                key={attempt}
                source={brandImage}
                accessible={false}
                aria-hidden
                style={{ flex: 1 }}
                onError={() => {
                  // A failed picture is only logged and removed; the text then takes the whole
                  // width and the ad stays pressable.
                  logger.warn({ campaignId: String(campaignId) }, "WARN/CHAT/AD_IMAGE_LOAD_FAILED");
                  settle("missing");
                }}
              />
            </View>
          )}
          <View className="flex-1 gap-1">
            {Boolean(title) && (
              <Text variant="subhead" weight="semibold" tone="default" numberOfLines={2}>
                {title}
              </Text>
            )}
            <Text variant="footnote" tone="muted" numberOfLines={3}>
              {adText}
            </Text>
          </View>
        </View>
      </Pressable>
    </View>
  );
}
