import { router } from "expo-router";
import { useEffect, useState } from "react";
import { View } from "react-native";

import { SearchField } from "@/design/controls/search-field";
import { SheetGrabber } from "@/design/dialogs/sheet-grabber";
import { SheetScrollView } from "@/design/lists/sheet-scroll-view";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { afterInteractions } from "@/platform/interaction/after-interactions";
import { announce } from "@/platform/interaction/announce";

import { useModels } from "./catalogue";
import { MAGIC_MODEL } from "./magic";
import { IMAGE_MODELS, VIDEO_MODELS } from "./media-models";
import { ModelCard } from "./model-card";
import { FilterChips } from "./picker/filter-chips";
import { findModels, findsMagic, type ModelFilter } from "./picker/find-models";
import { useModelChoice } from "./picker/model-choice";
import { MediaModelSection, ModelSection } from "./picker/model-section";
import { SelectionBar } from "./picker/selection-bar";

/** The number of cards that are rendered while the sheet opens. More would make its animation stutter. */
const FIRST_CARDS = 6;

/** The sheet to choose the text model or magic, and a model for images or videos. */
export function ModelPickerSheet() {
  const t = useText();
  const models = useModels();
  const { isMagic, isLoaded, model, mediaModel, hasChanged, ...choose } = useModelChoice();
  const [query, setQuery] = useState("");
  const [filter, setFilter] = useState<ModelFilter>("all");
  const [isReady, setReady] = useState(false);
  useEffect(() => afterInteractions(() => setReady(true)), []);

  const magic = { ...MAGIC_MODEL, label: t("models.magic") };
  const answering = isMagic ? magic : models.find(({ id }) => id === model);
  const available = models.filter(({ archived }) => !archived);
  const visibleIds = findModels(models, query, filter);
  const isMagicVisible = findsMagic(query, filter, magic.label);
  const textSection = { selectedId: isMagic ? undefined : model, visibleIds, onChoose: choose.chooseText };
  const mediaSection = { selectedId: mediaModel?.id, visibleIds, onChoose: choose.chooseMedia };
  return (
    <View className="flex-1 bg-card">
      <SheetGrabber />
      <View className="gap-3 pb-3">
        <View className="gap-3 px-5">
          <SelectionBar
            entry={isLoaded ? answering : undefined}
            mediaModel={mediaModel}
            hasChanged={hasChanged}
            onDone={() => router.back()}
          />
          <SearchField placeholder={t("models.searchPlaceholder")} value={query} onChangeText={setQuery} />
        </View>
        <FilterChips selected={filter} onSelect={setFilter} />
      </View>
      <SheetScrollView
        label={t("app.titles.model")}
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="gap-5 px-5 pt-1 pb-safe-offset-4"
      >
        {visibleIds.size === 0 && !isMagicVisible && (
          <NoMatches text={t("models.noMatches", { query: query.trim() || t(`models.filters.${filter}`) })} />
        )}
        {isMagicVisible && (
          <ModelCard
            model={magic}
            detail={t("models.magicSubtitle")}
            isSelected={isMagic}
            isHighlighted
            onPress={choose.chooseMagic}
          />
        )}
        <ModelSection
          title={t("models.sections.allModels")}
          models={isReady ? available : available.slice(0, FIRST_CARDS)}
          {...textSection}
        />
        {isReady && (
          <>
            <MediaModelSection title={t("models.sections.imageModels")} models={IMAGE_MODELS} {...mediaSection} />
            <MediaModelSection title={t("models.sections.videoModels")} models={VIDEO_MODELS} {...mediaSection} />
            <ModelSection
              title={t("models.sections.archived")}
              models={models.filter(({ archived }) => archived)}
              {...textSection}
            />
          </>
        )}
      </SheetScrollView>
    </View>
  );
}

function NoMatches({ text }: { text: string }) {
  useEffect(() => announce(text), [text]);
  return (
    <Text variant="subhead" tone="muted" className="py-8 text-center">
      {text}
    </Text>
  );
}
