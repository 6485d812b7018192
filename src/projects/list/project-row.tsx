/*
 * Draws one project in the list, with its symbol, name and either a label or its age. A press
 * opens the project, while a hold passes the project and the place of the touch to the screen,
 * which shows the menu.
 */
import { router } from "expo-router";
import { memo } from "react";
import { View } from "react-native";

import type { Project } from "@/api/records";
import { ListRow } from "@/design/lists/list-row";
import type { HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { projectAddress } from "../addresses";
import { formatListTimestamp } from "../list-texts";
import { nameOf, symbolOf } from "../project-symbols";

export type HeldProject = HoldMenuAnchor & { project: Project };

type ProjectRowProps = { project: Project; now: number; onHold: (held: HeldProject) => void };

/**
 * Memoised, so a row is drawn again when its project, now or onHold changes. The list therefore
 * passes a state setter as onHold, which keeps its identity.
 */
export const ProjectRow = memo(function ProjectRow({ project, now, onHold }: ProjectRowProps) {
  const t = useText();
  const { updatedAt } = project;
  const label = labelOf(project);
  // A label takes the place of the age. Without either, the trailing slot gets false, which draws
  // nothing.
  return (
    <ListRow
      className="min-h-14"
      icon={
        <Text variant="title-3" tone="default" className="w-7 text-center" allowFontScaling={false}>
          {symbolOf(project.symbol)}
        </Text>
      }
      title={nameOf(project, t)}
      trailing={
        label ? (
          <View className="shrink-0 rounded-full bg-muted px-2.5 py-0.5">
            <Text variant="caption" weight="medium" tone="muted">
              {t(label)}
            </Text>
          </View>
        ) : (
          updatedAt !== undefined && formatListTimestamp(updatedAt, t, now)
        )
      }
      onPress={() => router.navigate(projectAddress(project.id))}
      onHold={(at) => onHold({ project, ...at })}
    />
  );
});

function labelOf({ archived, status }: Project) {
  // Archived is tested first, so an archived draft reads as archived.
  if (archived) return "projects.archived";
  return status === "PENDING" ? "projects.draft" : undefined;
}
