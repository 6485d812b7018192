/*
 * Shows search results as a row of cards that scrolls sideways, with arrow buttons where there is
 * more to see. Layout and scroll events store the visible width and the offset; on each render
 * these become a Carousel, from which the arrows and their targets follow. The reply text decides
 * which card is the top pick, and an effect scrolls to that card when the pick or the sizes
 * change. Whether the cards animate in is settled once, at the first render.
 */
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { View, type ScrollView } from "react-native";
import Animated, { type CSSAnimationProperties } from "react-native-reanimated";

import { gravityTopPickIndex } from "@/chat/parts/gravity-results";
import type { ProductsPart, ServicesPart } from "@/chat/parts/message-part";
import { IconButton } from "@/design/controls/icon-button";
import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";
import { cn } from "@/design/text/cn";
import { CSS_EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

import { cardWidthIn, GAP, hasMoreAfter, hasMoreBefore, offsetToSee, pageFrom } from "./carousel";
import { ProductCard } from "./product-card";
import { ServiceCard } from "./service-card";

/** Between the conversation and the edge of its column. */
const MARGIN = 16;
/** Results that arrived longer ago appear without an animation, for example when the user scrolls back to them. */
const NEW_FOR_MS = 1500;

/**
 * The card at index 2 begins after 80 ms. Filling backwards keeps a waiting card at opacity 0;
 * otherwise it would show, vanish and then fade in. With no end state given, the animation ends at
 * the card's own style.
 */
const entranceOf = (index: number) =>
  ({
    animationName: { from: { opacity: 0, transform: [{ translateY: 6 }] } },
    animationDuration: 220,
    animationDelay: 40 * index,
    animationFillMode: "backwards",
    animationTimingFunction: CSS_EASE_OUT,
  }) satisfies CSSAnimationProperties;

type GravityResultCardsProps = {
  part: ProductsPart | ServicesPart;
  /** The answer's text after the results, which may link to some of them. */
  replyText: string;
  /**
   * Also lets the scroll to the top pick be animated; in a finished answer it jumps.
   */
  isStreaming: boolean;
};

/** The products or services that a search has found. The first one that the answer links to is highlighted. */
export function GravityResultCards({ part, replyText, isStreaming }: GravityResultCardsProps) {
  const isStill = useReducedMotion();
  const scroller = useRef<ScrollView>(null);
  const [viewportWidth, setViewportWidth] = useState(0);
  const [offset, setOffset] = useState(0);
  const [openedAt] = useState(Date.now);
  // Kept as initial state, so the end of streaming doesn't cut the entrance short. Results without
  // receivedAt count as received at 0, long ago, and don't animate.
  const [isEntering] = useState(isStreaming && !isStill && openedAt - (part.receivedAt ?? 0) < NEW_FOR_MS);

  const results = part.type === "products" ? part.products : part.options;
  const cardWidth = cardWidthIn(viewportWidth, part.type, results.length);
  // Leaves out the margins at both ends, as viewportWidth does, so offsets match the scroller's
  // own. Five products give 5 * 176 - 12 = 868.
  const carousel = { offset, viewportWidth, contentWidth: results.length * (cardWidth + GAP) - GAP };
  const topPick = gravityTopPickIndex(results, replyText);

  const scrollTo = (x: number, animated: boolean) => scroller.current?.scrollTo({ x, animated });

  // Needs a pick, where a negative index means none, and a first layout, since with a width of 0
  // no card would count as visible.
  const showTopPick = useEffectEvent(() => {
    if (topPick < 0 || viewportWidth === 0) return;
    const place = offsetToSee(carousel, topPick, cardWidth);
    if (place !== undefined) scrollTo(place, isStreaming && !isStill);
  });
  // The offset isn't listed, so a user who scrolls away from the pick isn't pulled back by that
  // scroll.
  useEffect(() => showTopPick(), [topPick, viewportWidth, cardWidth, carousel.contentWidth]);

  return (
    <View className="py-3">
      <View>
        <HorizontalScrollView
          ref={scroller}
          // The keyboard reaches its cards, not the scroller itself.
          tabIndex={-1}
          // Cards scroll out at the edges of the screen, not at the margins of the text.
          style={{ marginHorizontal: -MARGIN }}
          snapToInterval={cardWidth + GAP}
          decelerationRate="fast"
          className="web:snap-x web:snap-mandatory web:scroll-px-4"
          contentContainerStyle={{ gap: GAP, paddingHorizontal: MARGIN }}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => setOffset(nativeEvent.contentOffset.x)}
          onLayout={({ nativeEvent }) => setViewportWidth(nativeEvent.layout.width - 2 * MARGIN)}
        >
          {results.map((result, index) => (
            <Animated.View
              key={`${result.click_url} ${index}`}
              className="web:snap-start"
              style={[{ width: cardWidth }, isEntering && entranceOf(index)]}
            >
              {"price" in result ? (
                <ProductCard product={result} isTopPick={index === topPick} />
              ) : (
                <ServiceCard service={result} isTopPick={index === topPick} />
              )}
            </Animated.View>
          ))}
        </HorizontalScrollView>
        {hasMoreBefore(carousel) && <Arrow direction={-1} onPress={() => scrollTo(pageFrom(carousel, -1), !isStill)} />}
        {hasMoreAfter(carousel) && <Arrow direction={1} onPress={() => scrollTo(pageFrom(carousel, 1), !isStill)} />}
      </View>
      <View className="mt-4 h-px bg-border" />
    </View>
  );
}

/** The button at an edge of the cards that scrolls on. */
function Arrow({ direction, onPress }: { direction: -1 | 1; onPress: () => void }) {
  const t = useText();
  const isBack = direction === -1;
  // The wrapper spans the full height to centre the button; box-none lets touches around the
  // button through to the cards.
  return (
    <View
      className={cn("absolute inset-y-0 justify-center", isBack ? "left-1" : "right-1")}
      style={{ pointerEvents: "box-none" }}
    >
      <IconButton
        icon={isBack ? ChevronLeft : ChevronRight}
        label={t(isBack ? "chat.results.previous" : "chat.results.next")}
        variant="secondary"
        size="sm"
        className="border border-border shadow-float"
        onPress={() => {
          analytics.track({ name: isBack ? "chat_result_cards_previous_action" : "chat_result_cards_next_action" });
          onPress();
        }}
      />
    </View>
  );
}
