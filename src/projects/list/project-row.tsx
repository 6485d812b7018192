import { memo } from "react";
import { Pressable, View, type GestureResponderEvent } from "react-native";

import type { Project } from "@/api/records";
import { readLongPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { DRAWER_ROW } from "@/drawer/drawer-row";
import { useText } from "@/i18n";
import { contextMenu } from "@/platform/context-menu";

import { formatListTimestamp } from "../list-age";
import { openProject } from "../open-project";
import { nameOf, symbolOf } from "../project-symbols";

export type HeldProject = HoldMenuAnchor & { project: Project };

type ProjectRowProps = { project: Project; now: number; onHold: (held: HeldProject) => void };

export const ProjectRow = memo(function ProjectRow({ project, now, onHold }: ProjectRowProps) {
  const t = useText();
  const hold = (event: GestureResponderEvent) => onHold({ project, ...readLongPress(event) });
  const { updatedAt } = project;
  const label = labelOf(project);
  return (
    <Pressable
      role="button"
      accessibilityHint={t("drawer.longPressHint")}
      className={cn(DRAWER_ROW, "min-h-14 gap-3 px-4 active:bg-accent")}
      onPress={() => openProject(project.id)}
      onLongPress={hold}
      {...contextMenu(hold)}
    >
      <Text variant="title-3" className="w-7 text-center" allowFontScaling={false}>
        {symbolOf(project.symbol)}
      </Text>
      <Text variant="body" tone="default" numberOfLines={1} className="flex-1">
        {nameOf(project, t)}
      </Text>
      {label ? (
        <View className="shrink-0 rounded-full bg-muted px-2.5 py-0.5">
          <Text variant="caption" weight="medium" tone="muted">
            {t(label)}
          </Text>
        </View>
      ) : (
        updatedAt !== undefined && (
          <Text variant="footnote" tone="muted" className="shrink-0">
            {formatListTimestamp(updatedAt, now)}
          </Text>
        )
      )}
    </Pressable>
  );
});

function labelOf({ archived, status }: Project) {
  if (archived) return "projects.archived";
  return status === "PENDING" ? "projects.draft" : undefined;
}
