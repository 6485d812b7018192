import Image from "lucide-react-native/icons/image";
import Video from "lucide-react-native/icons/video";
import { Fragment } from "react";
import { ScrollView, View } from "react-native";

import { Chip } from "@/design/controls/chip";
import type { IconGlyph } from "@/design/text/icon";
import { useText } from "@/i18n";

import type { ModelFilter } from "./find-models";

const GROUPS: readonly (readonly { filter: ModelFilter; icon?: IconGlyph }[])[] = [
  [{ filter: "all" }, { filter: "image", icon: Image }, { filter: "video", icon: Video }],
  [{ filter: "reasoning" }, { filter: "coding" }, { filter: "writing" }, { filter: "speed" }],
];

export function FilterChips({
  selected,
  onSelect,
}: {
  selected: ModelFilter;
  onSelect: (filter: ModelFilter) => void;
}) {
  const t = useText();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={{ flexGrow: 0 }}
      contentContainerClassName="items-center gap-2 px-5"
    >
      {GROUPS.map((chips, group) => (
        <Fragment key={group}>
          {group > 0 && <View className="h-5 w-px bg-border" />}
          {chips.map(({ filter, icon }) => (
            <Chip
              key={filter}
              label={t(`models.filters.${filter}`)}
              icon={icon}
              isSelected={filter === selected}
              onPress={() => onSelect(filter)}
            />
          ))}
        </Fragment>
      ))}
    </ScrollView>
  );
}
