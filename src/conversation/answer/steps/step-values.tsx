/*
 * Shows the values of a step as a column of labels without repeats. Values are reduced to text,
 * matched against the models in the store and merged by identity; what matches a model is drawn as
 * plain text, the rest as a chip. Links have no text here and drop out.
 */
import { View } from "react-native";

import type { TextModel } from "@/api/models";
import { useModel } from "@/models/model-store";
import type { ProgressValue } from "@/chat/parts/message-part";
import { Text } from "@/design/text/text";

type NamedValue = { label: string; model?: TextModel };

function textOf(value: ProgressValue): string {
  if (value.type === "TEXT") return value.value;
  return value.type === "FILE" ? value.title : "";
}

/** Each value once: a model may be named by its id and by its label. */
export function nameValues(values: readonly ProgressValue[], models: readonly TextModel[]): NamedValue[] {
  // A map keeps insertion order, so labels appear in the order of their first mention.
  const named = new Map<string, NamedValue>();
  for (const text of values.map(textOf).filter(Boolean)) {
    const model = models.find(({ id, label }) => id === text || label === text);
    // For a model with id "m1" and label "One", the texts "m1" and "One" both get the identity
    // "m1" and give one entry labelled "One".
    const identity = model?.id ?? text;
    if (!named.has(identity)) named.set(identity, { label: model?.label ?? text, model });
  }
  return [...named.values()];
}

function ValueChip({ label, model }: NamedValue) {
  if (model) {
    return (
      <Text variant="footnote" tone="muted" numberOfLines={1} className="shrink">
        {label}
      </Text>
    );
  }
  return (
    <View className="shrink rounded-md bg-muted px-2 py-0.5">
      <Text variant="footnote" tone="default" numberOfLines={1}>
        {label}
      </Text>
    </View>
  );
}

/** What a step worked with, such as files, models and terms. */
export function StepValues({ values }: { values: readonly ProgressValue[] }) {
  const models = useModel((state) => state.models);
  const named = nameValues(values, models);
  // Avoids an empty view, which would still take up a gap in the parent's column.
  if (named.length === 0) return null;
  return (
    <View className="items-start gap-1">
      {named.map((value) => (
        <ValueChip key={value.model?.id ?? value.label} {...value} />
      ))}
    </View>
  );
}
