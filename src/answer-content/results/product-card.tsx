/*
 * Draws one product result as a pressable card: a square picture box above the name, the merchant
 * and the price. The card frame, the border and the star come from the parts shared with service
 * cards, and a press goes through openResult with the kind "products". The price row works out for
 * itself whether a reduction can be shown.
 */
import { Image } from "expo-image";
import ImageOff from "lucide-react-native/icons/image-off";
import { View } from "react-native";

import type { ProductResult } from "@/api/result-schemas";
import { formatGravityPrice, gravityDiscount } from "@/chat/parts/gravity-results";
import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useInterfaceLanguage, useLocalized } from "@/i18n";
import { formatPercent } from "@/i18n/numbers";
import { useLoadAttempt } from "@/utils/use-load-attempt";

import { openResult } from "./open-result";
import { borderOf, ResultCard, TopPickStar } from "./result-card";

/**
 * The inner box's corners follow the outer ones. With Tailwind's default sizes the outer radius is
 * 16px: less the 1px border that gives 15px, and less the top pick's 3px padding as well it gives
 * 12px, which is rounded-xl.
 */
export function ProductCard({ product, isTopPick }: { product: ProductResult; isTopPick: boolean }) {
  const { name, merchant, image_url, click_url } = product;
  // The attempt number is the image's key, so a new number mounts a fresh Image and loads it
  // again. A load error settles as "missing", and the placeholder icon then takes the picture's
  // place, as it does for an empty image_url.
  const { attempt, isMissing, settle } = useLoadAttempt();
  return (
    <ResultCard isTopPick={isTopPick} className="gap-2" onPress={() => openResult(click_url, "products")}>
      {/* The box is light in the dark scheme too, so the top pick's border stands off it. */}
      <View className={cn("aspect-square rounded-2xl", borderOf(isTopPick), isTopPick && "p-[3px]")}>
        <View
          className={cn(
            "flex-1 items-center justify-center overflow-hidden bg-product-image",
            isTopPick ? "rounded-xl" : "rounded-[15px]",
          )}
        >
          {image_url !== "" && !isMissing ? (
            <Image
              key={attempt}
              source={image_url}
              accessible={false}
              aria-hidden
              contentFit="contain"
              transition={150}
              style={{ width: "100%", height: "100%" }}
              onError={() => settle("missing")}
            />
          ) : (
            <Icon icon={ImageOff} className="size-6 text-black/50" />
          )}
        </View>
        {isTopPick && <TopPickStar className="left-2" />}
      </View>
      <View className="gap-0.5">
        <Text variant="subhead" weight="medium" tone="default" numberOfLines={2}>
          {name}
        </Text>
        <Text variant="footnote" tone="muted" numberOfLines={1}>
          {merchant}
        </Text>
        <Price product={product} />
      </View>
    </ResultCard>
  );
}

function Price({ product }: { product: ProductResult }) {
  const language = useInterfaceLanguage();
  const writePercent = useLocalized(formatPercent);
  const { price, regular_price, currency } = product;
  // Null means there is no reduction to show, and then only the current price appears. The old
  // price must be present too, because it is drawn struck through beside the percentage. The
  // discount is negated before formatting, so a positive one reads as a reduction.
  const discount = gravityDiscount(product);
  return (
    <View className="flex-row flex-wrap items-center gap-x-1.5">
      <Text variant="subhead" weight="semibold" tone="default">
        {formatGravityPrice(price, currency, language)}
      </Text>
      {discount !== null && regular_price !== null && (
        <>
          <Text variant="footnote" tone="muted" className="line-through">
            {formatGravityPrice(regular_price, currency, language)}
          </Text>
          <Text variant="footnote" weight="medium" tone="success">
            {writePercent(-discount)}
          </Text>
        </>
      )}
    </View>
  );
}
