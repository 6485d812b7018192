import { memo, useEffect, useRef, useState } from "react";
import { Pressable, StyleSheet, View, type ViewStyle } from "react-native";
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from "react-native-reanimated";

import { cn } from "@/design/text/cn";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useAppColorScheme } from "@/design/theme/appearance";
import { EASE_OUT, SPRING } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useText } from "@/i18n";
import { selectedState } from "@/platform/interaction/accessibility-props";

import type { TokenBurn } from "./media-models";
import { ModelIcon, type ModelIconSource } from "./model-icon";
import { TokenBurnMeter } from "./token-burn-meter";

/** What a card needs to know of a text, image or video model, or of magic. */
export type CardModel = {
  id: string;
  label: string;
  isNew?: boolean;
  tokenBurn?: TokenBurn;
} & ModelIconSource;

type ModelCardProps = {
  model: CardModel;
  isSelected: boolean;
  onPress: (id: string) => void;
  /** Shows the card as the recommended choice. */
  isHighlighted?: boolean;
  detail?: string;
};

const ICON_SIZE = 26;
const PRESS_MS = 120;

/** The accent colour, and the opacities of its tints, which are appended to it as hexadecimal digits. */
const HIGHLIGHT = {
  light: { accent: "#6D28D9", fill: "0A", fillSelected: "1A", border: "38", badge: "1F" },
  dark: { accent: "#C4B5FD", fill: "14", fillSelected: "29", border: "5C", badge: "29" },
};

function highlightStyle(scheme: keyof typeof HIGHLIGHT, isSelected: boolean): ViewStyle {
  const { accent, fill, fillSelected, border } = HIGHLIGHT[scheme];
  return isSelected
    ? { backgroundColor: accent + fillSelected, borderColor: accent }
    : { backgroundColor: accent + fill, borderColor: accent + border };
}

/** The model's icon, which grows for a moment when the model is chosen. */
function EngagingMark({ model, isSelected }: Pick<ModelCardProps, "model" | "isSelected">) {
  const scale = useSharedValue(1);
  const wasSelected = useRef(isSelected);
  useEffect(() => {
    if (isSelected && !wasSelected.current) {
      scale.set(withSequence(withTiming(1.16, { duration: 140, easing: EASE_OUT }), withSpring(1, SPRING.press)));
    }
    wasSelected.current = isSelected;
  }, [isSelected, scale]);
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return (
    <Animated.View style={style}>
      <ModelIcon model={model} size={ICON_SIZE} />
    </Animated.View>
  );
}

function RecommendedBadge() {
  const t = useText();
  const { accent, badge } = HIGHLIGHT[useAppColorScheme()];
  return (
    <View className="rounded-md px-1.5 py-0.5" style={{ backgroundColor: accent + badge }}>
      <Text
        variant="caption-2"
        weight="medium"
        numberOfLines={1}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        style={{ color: accent }}
      >
        {t("models.card.recommended")}
      </Text>
    </View>
  );
}

function NewBadge() {
  const t = useText();
  return (
    <View
      className="shrink-0 rounded-md border-info/60 px-1.5 py-0.5"
      style={{ borderWidth: StyleSheet.hairlineWidth }}
    >
      <Text
        variant="caption-2"
        weight="medium"
        tone="info"
        numberOfLines={1}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
      >
        {t("models.card.new")}
      </Text>
    </View>
  );
}

/** A model in the picker. It is memoized, since each letter of a search renders the whole list. */
export const ModelCard = memo(function ModelCard({
  model,
  isSelected,
  onPress,
  isHighlighted = false,
  detail,
}: ModelCardProps) {
  const t = useText();
  const scheme = useAppColorScheme();
  const prefersReducedMotion = useReducedMotion();
  const [isPressed, setPressed] = useState(false);
  const { id, label, isNew = false, tokenBurn } = model;
  return (
    <Animated.View
      style={{
        transform: [{ scale: isPressed ? 0.98 : 1 }],
        transitionProperty: "transform",
        transitionDuration: prefersReducedMotion ? 0 : PRESS_MS,
      }}
    >
      <Pressable
        role="button"
        aria-label={t(isHighlighted ? "models.card.useRecommended" : "models.card.use", { model: label })}
        {...selectedState(isSelected)}
        onPress={() => onPress(id)}
        onPressIn={() => setPressed(true)}
        onPressOut={() => setPressed(false)}
        className={cn(
          "flex-row items-center gap-3 rounded-2xl",
          // The padding shrinks by the width of the thicker border, so that the content doesn't move.
          isSelected ? "border-2 p-[13px]" : "border p-3.5",
          !isHighlighted && "bg-card",
          !isHighlighted && (isSelected ? "border-foreground" : "border-border"),
        )}
        style={isHighlighted && highlightStyle(scheme, isSelected)}
      >
        {isHighlighted ? (
          <EngagingMark model={model} isSelected={isSelected} />
        ) : (
          <ModelIcon model={model} size={ICON_SIZE} />
        )}
        <View className="min-w-0 flex-1 gap-0.5">
          <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
            <Text variant="callout" weight="medium" tone="default" numberOfLines={2} className="shrink">
              {label}
            </Text>
            {isHighlighted && <RecommendedBadge />}
          </View>
          {detail !== undefined && (
            <Text variant="footnote" tone="muted" numberOfLines={2}>
              {detail}
            </Text>
          )}
        </View>
        {isNew && <NewBadge />}
        {tokenBurn && <TokenBurnMeter level={tokenBurn} />}
      </Pressable>
    </Animated.View>
  );
});
