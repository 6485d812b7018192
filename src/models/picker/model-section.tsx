import { View } from "react-native";

import type { TextModel } from "@/api/models";
import { Text } from "@/design/text/text";

import type { MediaModel } from "../media-models";
import { ModelCard, type CardModel } from "../model-card";

type SectionProps<Model, Choice> = {
  title: string;
  models: readonly Model[];
  selectedId?: string;
  /** The cards of other models are hidden, not removed, so that a search doesn't have to render them again. */
  visibleIds: ReadonlySet<string>;
  onChoose: (choice: Choice) => void;
};

function Section({ title, models, selectedId, visibleIds, onChoose }: SectionProps<CardModel, string>) {
  const isVisible = models.some(({ id }) => visibleIds.has(id));
  return (
    <View className={isVisible ? "gap-2" : "hidden"}>
      <Text variant="footnote" weight="medium" tone="muted" role="heading">
        {title}
      </Text>
      {models.map((model) => (
        <View key={model.id} className={visibleIds.has(model.id) ? undefined : "hidden"}>
          <ModelCard model={model} isSelected={model.id === selectedId} onPress={onChoose} />
        </View>
      ))}
    </View>
  );
}

export function ModelSection(props: SectionProps<TextModel, string>) {
  return <Section {...props} />;
}

export function MediaModelSection({ models, onChoose, ...props }: SectionProps<MediaModel, MediaModel>) {
  function choose(id: string) {
    const model = models.find((candidate) => candidate.id === id);
    if (model) onChoose(model);
  }
  return <Section {...props} models={models} onChoose={choose} />;
}
