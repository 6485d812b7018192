/*
 * Draws the details of a progress part, and the source list of a web search. Parts in which magic
 * chose a model get one line per step with the model's name. In other parts each step shows its
 * name, tags and values, and the values are first matched against the known models so that ids
 * turn into labels. The source list takes its links directly and shares no state with the steps.
 */
import { Pressable, View } from "react-native";

import { Favicon } from "@/answer-content/sources/favicon";
import { getDomain, openSource } from "@/answer-content/sources/web-source";
import type { TextModel } from "@/api/models";
import type { ProgressPart, ProgressStep, ProgressValue, SourceLink } from "@/chat/parts/message-part";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { useModels } from "@/models/catalogue";
import { findMediaModel } from "@/models/media-models";

import { isImageStep, isMagicPart, isWebSearchStep } from "./step-kinds";

/** A web search shows no name: its sources are listed instead. */
function StepRow({ step }: { step: ProgressStep }) {
  // The values are drawn for each kind of step, even where the name is held back. Tags are read
  // only after `isImageStep` has accepted the step.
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
  // The index keeps keys distinct when two steps have the same id.
  return steps.map((step, index) => <StepRow key={`${step.id} ${index}`} step={step} />);
}

/** The steps in which magic has chosen a model, with the name of the model. */
function MagicSteps({ part: { steps, metadata } }: { part: ProgressPart }) {
  const models = useModels();
  // Text values from all steps of the part, as the model may be named in any one of them.
  const named = steps.flatMap(({ values }) => values.flatMap((value) => (value.type === "TEXT" ? [value.value] : [])));
  // The id in the metadata wins. Only if the catalogue doesn't have it are the text values
  // searched, by id or by label.
  const model =
    models.find(({ id }) => id === metadata?.model) ??
    models.find(({ id, label }) => named.includes(id) || named.includes(label));
  // A model that isn't in the catalogue is shown by its raw id. With neither, the line has just
  // the step's name, without the dot.
  const modelLabel = model?.label ?? metadata?.model;
  return steps.map((step, index) => (
    <View key={`${step.id} ${index}`} className="flex-row flex-wrap items-center gap-x-1.5">
      <Text variant="footnote" tone="muted">
        {step.name}
      </Text>
      {modelLabel && (
        <>
          <Text variant="footnote" tone="muted" aria-hidden className="opacity-50">
            ·
          </Text>
          <Text variant="footnote" tone="muted" numberOfLines={2} className="shrink">
            {modelLabel}
          </Text>
        </>
      )}
    </View>
  ));
}

/**
 * Chooses for the part as a whole, so its steps are all drawn in the same way.
 */
export const ProgressSteps = ({ part }: { part: ProgressPart }) =>
  isMagicPart(part) ? <MagicSteps part={part} /> : <StepList steps={part.steps} />;

/**
 * `model` is set when the text matched a known model. It decides the look of the value and serves
 * as its key.
 */
type NamedValue = { label: string; model?: Pick<TextModel, "id" | "label"> };

/**
 * Values of other types give an empty string, which `nameValues` filters out together with empty
 * texts and titles.
 */
function textOf(value: ProgressValue): string {
  if (value.type === "TEXT") return value.value;
  return value.type === "FILE" ? value.title : "";
}

/** Labels for the values, each only once, although a model may occur both by its id and by its label. */
function nameValues(values: readonly ProgressValue[], models: readonly TextModel[]): NamedValue[] {
  // A map keeps the order in which keys were added, so values appear in the order of their first
  // occurrence. If a model has the id "m1" and the label "One", the values "m1", "report", "One"
  // give two entries, "One" and "report", because the third value leads to the identity "m1"
  // again.
  const named = new Map<string, NamedValue>();
  for (const text of values.map(textOf).filter(Boolean)) {
    // The catalogue is searched first, and the media models only when it has no match.
    const model = models.find(({ id, label }) => id === text || label === text) ?? findMediaModel(text);
    const identity = model?.id ?? text;
    if (!named.has(identity)) named.set(identity, { label: model?.label ?? text, model });
  }
  return [...named.values()];
}

function ValueChip({ label, model }: NamedValue) {
  // Names of models are plain text on up to two lines. Anything else gets a filled chip and is cut
  // after one line.
  if (model) {
    return (
      <Text variant="footnote" tone="muted" numberOfLines={2} className="shrink">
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

/** What a step has used, such as files, models and search terms. */
function StepValues({ values }: { values: readonly ProgressValue[] }) {
  const models = useModels();
  const named = nameValues(values, models);
  // Returns nothing instead of an empty view, which would still take up a gap in a column with
  // spacing.
  if (named.length === 0) return null;
  return (
    <View className="items-start gap-1">
      {named.map((value) => (
        <ValueChip key={value.model?.id ?? value.label} {...value} />
      ))}
    </View>
  );
}

type SourcesListProps = {
  sources: readonly SourceLink[];
  /** The search is still running: keep the newest sources in view. */
  isSearching?: boolean;
  /** Without a limit of its height, for use inside another scroll view. */
  plain?: boolean;
};

/**
 * The whole row is one link, with a spoken label made of title and domain. If the title is empty,
 * the domain takes its place.
 */
function SourceRow({ url, title }: SourceLink) {
  const t = useText();
  const domain = getDomain(url);
  return (
    <Pressable
      role="link"
      aria-label={t("chat.assistant.sourceLabel", { title: title || domain, domain })}
      accessibilityHint={t("chat.assistant.opensInBrowser")}
      className="min-h-10 flex-row items-center gap-2 active:opacity-60"
      onPress={() => void openSource(url)}
    >
      <Favicon url={url} size={14} />
      <Text variant="caption" tone="default" numberOfLines={1} className="flex-1">
        {title || domain}
      </Text>
      <Text variant="caption-2" tone="muted" numberOfLines={1} className="max-w-2/5">
        {domain}
      </Text>
    </Pressable>
  );
}

/** The pages that a web search has found. */
export function SourcesList({ sources, isSearching = false, plain = false }: SourcesListProps) {
  // Two sources may share a url, so the position is added to the key.
  const rows = (
    <View>
      {sources.map((source, index) => (
        <SourceRow key={`${source.url} ${index}`} {...source} />
      ))}
    </View>
  );
  // A list inside another scroll view should be `plain`, or it would scroll within a scrolling
  // area. `isSearching` is then ignored, since there is no window to follow the newest row.
  return plain ? rows : <SlidingWindow follow={isSearching}>{rows}</SlidingWindow>;
}
