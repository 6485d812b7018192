import { View } from "react-native";
import Animated, { FadeIn, FadeOut, LayoutAnimationConfig } from "react-native-reanimated";

import { Button } from "@/design/controls/button";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useThemeColor } from "@/design/theme/colors";
import { EASE_OUT } from "@/design/theme/motion";
import { RichText, useText } from "@/i18n";

import type { MediaModel } from "../media-models";
import { ModelIcon, ModelIconPair, type ModelIconSource } from "../model-icon";

/** A text model, or magic. */
type AnsweringModel = {
  label: string;
} & ModelIconSource;

type SelectionBarProps = {
  hasChanged: boolean;
  mediaModel?: MediaModel;
  onDone: () => void;
  /** Undefined until it is loaded. */
  entry?: AnsweringModel;
};

const FADE_MS = 150;
const ENTER = FadeIn.duration(FADE_MS).easing(EASE_OUT);
const LEAVE = FadeOut.duration(FADE_MS).easing(EASE_OUT);

function Selection({ entry, mediaModel }: { entry: AnsweringModel; mediaModel?: MediaModel }) {
  const sheetColor = useThemeColor("card");
  const name = <Text tone="default" weight="semibold" />;
  return (
    <>
      {mediaModel ? (
        <ModelIconPair lead={entry} trail={mediaModel} size={20} ringColor={sheetColor} />
      ) : (
        <ModelIcon model={entry} size={24} />
      )}
      <Text
        variant="subhead"
        tone="muted"
        numberOfLines={2}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        className="shrink"
      >
        {mediaModel ? (
          <RichText
            text="models.pairedWith"
            tags={{ model: name, media: name }}
            values={{ model: entry.label, media: mediaModel.label }}
          />
        ) : (
          <Text tone="default" weight="semibold">
            {entry.label}
          </Text>
        )}
      </Text>
    </>
  );
}

/** Shows the current choice, with a button to close the picker. Each choice has already taken effect. */
export function SelectionBar({ hasChanged, mediaModel, onDone, entry }: SelectionBarProps) {
  const t = useText();
  return (
    <View className="flex-row items-center gap-3">
      <View className="min-h-9 flex-1 justify-center">
        <LayoutAnimationConfig skipEntering>
          {entry && (
            <Animated.View
              key={`${entry.label} ${mediaModel?.id}`}
              entering={ENTER}
              exiting={LEAVE}
              className="flex-row items-center gap-2"
            >
              <Selection entry={entry} mediaModel={mediaModel} />
            </Animated.View>
          )}
        </LayoutAnimationConfig>
      </View>
      <Button label={t("models.done")} size="sm" variant={hasChanged ? "primary" : "secondary"} onPress={onDone} />
    </View>
  );
}
