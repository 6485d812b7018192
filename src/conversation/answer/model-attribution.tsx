/*
 * Puts a name, one or two icons and an age above an answer. The model's id is looked up in the
 * catalogue, and its label falls back to the assistant's name. A media model adds a second icon
 * and name, and the heading then has one spoken label for the pair. The age is worked out from the
 * current time of the shared clock hook.
 */
import { View } from "react-native";

import type { MediaModel } from "@/models/media-models";
import { ModelIcon, ModelIconPair } from "@/models/model-icon";
import { useModels } from "@/models/catalogue";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { humanizeTimestamp } from "@/i18n/humanize-timestamp";
import { useNow } from "@/utils/clock";

const ASSISTANT_NAME = "Zephal";
const ICON_SIZE = 18;

type ModelAttributionProps = {
  /** Magic chose the model. */
  isMagic: boolean;
  /** The model that made the answer's images or videos. */
  mediaModel?: MediaModel;
  /**
   * Not looked up when `isMagic` is set.
   */
  modelId?: string;
  timestamp: number;
};

/** The line above an answer: the models that wrote it, and how long ago. */
export function ModelAttribution({ isMagic, mediaModel, modelId, timestamp }: ModelAttributionProps) {
  const t = useText();
  const models = useModels();
  // Stays undefined for magic, and also for an id that the catalogue doesn't have. Both cases show
  // the assistant's name, and the icon gets an empty object instead of a model.
  const model = isMagic ? undefined : models.find(({ id }) => id === modelId);
  const now = useNow();
  // May be an empty string, and then the divider is left out along with the age.
  const age = humanizeTimestamp(timestamp, t, now);
  const lead = model?.label ?? ASSISTANT_NAME;
  return (
    <View className="flex-row items-center gap-2 pb-1">
      {mediaModel ? (
        <ModelIconPair lead={model ?? {}} trail={mediaModel} size={ICON_SIZE} />
      ) : (
        <ModelIcon model={model ?? {}} size={ICON_SIZE} />
      )}
      <View
        accessible
        role="heading"
        aria-label={mediaModel ? t("chat.modelPair", { lead, trail: mediaModel.label }) : lead}
        className="shrink flex-row items-center gap-1"
      >
        <Text variant="footnote" tone="muted" numberOfLines={2} className="shrink">
          {lead}
        </Text>
        {mediaModel && (
          <>
            <Text variant="footnote" tone="muted" className="opacity-60">
              &
            </Text>
            <Text variant="footnote" tone="muted" numberOfLines={2} className="shrink">
              {mediaModel.label}
            </Text>
          </>
        )}
      </View>
      {age !== "" && (
        <>
          <View className="h-3.5 w-px bg-border" />
          <Text variant="caption" tone="muted" className="shrink-0">
            {age}
          </Text>
        </>
      )}
    </View>
  );
}
