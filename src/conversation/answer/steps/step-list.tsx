/*
 * Lists the steps of a progress part in one of two layouts. An automatic choice puts the chosen
 * model beside each step name, while other parts show name, image tags and values in a column.
 * Both read the steps as given and keep no state; the model list comes from the store.
 */
import { View } from "react-native";

import { useModel } from "@/models/model-store";
import type { ProgressPart, ProgressStep } from "@/chat/parts/message-part";
import { Text } from "@/design/text/text";

import { isImageStep, isMagicPart, isWebSearchStep } from "./step-kinds";
import { StepValues } from "./step-values";

/** A web search is told by its sources instead. */
function StepRow({ step }: { step: ProgressStep }) {
  // Web search steps lose only their name here. Their values still go to StepValues, which drops
  // links, so text and files remain visible.
  return (
    <>
      {step.name !== "" && !isWebSearchStep(step) && (
        <Text variant="footnote" tone="muted">
          {step.name}
        </Text>
      )}
      {isImageStep(step) &&
        step.tags.map((tag, index) => (
          <Text key={index} variant="footnote" tone="muted" numberOfLines={3}>
            {tag}
          </Text>
        ))}
      <StepValues values={step.values} />
    </>
  );
}

function StepList({ steps }: { steps: readonly ProgressStep[] }) {
  // The index keeps keys distinct when steps share an id or have none.
  return steps.map((step, index) => <StepRow key={`${step.id} ${index}`} step={step} />);
}

/** The steps of an automatic choice, each beside the model that was chosen. */
function MagicSteps({ part: { steps, metadata } }: { part: ProgressPart }) {
  const models = useModel((state) => state.models);
  // Texts are gathered from all steps, since the one that names the model may not be the one being
  // drawn.
  const named = steps.flatMap(({ values }) => values.flatMap((value) => (value.type === "TEXT" ? [value.value] : [])));
  // The id in the metadata wins. Otherwise the first model in store order whose id or label equals
  // one of the texts is taken.
  const model =
    models.find(({ id }) => id === metadata?.model) ??
    models.find(({ id, label }) => named.includes(id) || named.includes(label));
  // An id that the store doesn't know is shown as it is; with neither, the rows have just their
  // names.
  const modelLabel = model?.label ?? metadata?.model;
  return steps.map((step, index) => (
    <View key={`${step.id} ${index}`} className="flex-row items-center gap-1.5">
      <Text variant="footnote" tone="muted">
        {step.name}
      </Text>
      {modelLabel && (
        <>
          <Text variant="footnote" tone="muted" aria-hidden className="opacity-50">
            ·
          </Text>
          <Text variant="footnote" tone="muted" numberOfLines={1} className="shrink">
            {modelLabel}
          </Text>
        </>
      )}
    </View>
  ));
}

export const ProgressSteps = ({ part }: { part: ProgressPart }) =>
  isMagicPart(part) ? <MagicSteps part={part} /> : <StepList steps={part.steps} />;
