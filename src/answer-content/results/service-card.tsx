/*
 * Draws one service result as a text card with name, description and category, using the shared
 * card frame and opening its address through openResult.
 */
import type { ServiceResult } from "@/api/result-schemas";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";

import { openResult } from "./open-result";
import { borderOf, ResultCard, TopPickStar } from "./result-card";

/**
 * The star lies over the card's corner and takes no room in the layout, so a top pick's name gets
 * padding at its right. Both the padding and the star apply only from the sm width up.
 */
export function ServiceCard({ service, isTopPick }: { service: ServiceResult; isTopPick: boolean }) {
  const { name, description, category, click_url } = service;
  return (
    <ResultCard
      isTopPick={isTopPick}
      className={cn("flex-1 gap-1 rounded-2xl bg-card p-3", borderOf(isTopPick))}
      onPress={() => openResult(click_url, "services")}
    >
      <Text
        variant="subhead"
        weight="semibold"
        tone="default"
        numberOfLines={1}
        className={isTopPick ? "sm:pr-7" : undefined}
      >
        {name}
      </Text>
      <Text variant="footnote" tone="muted" numberOfLines={2}>
        {description}
      </Text>
      <Text variant="caption" tone="muted" numberOfLines={1} className="mt-auto pt-1">
        {category}
      </Text>
      {isTopPick && <TopPickStar className="right-2" />}
    </ResultCard>
  );
}
