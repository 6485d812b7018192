/*
 * Provides two screens for the files of a project: a grid with filters, uploads and deletion, and
 * a pager for viewing. Both read the project through `useProject` and derive the list with
 * `projectFiles`, which lets the grid pass a file to the pager as a mere index in the route. After
 * an upload settles the project is loaded again, and the new list flows from there through the
 * filter into the grid.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router, useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";

import { refreshLists } from "@/api/cached-lists";
import { MO } from "@/api/mutations";
import { projectKeys, QO } from "@/api/queries";
import { Chip } from "@/design/controls/chip";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { ListEmpty } from "@/design/lists/list-states";
import { Placeholder } from "@/design/lists/paged-list";
import { useText } from "@/i18n";

import { projectFiles } from "../project-files";
import { projectRights } from "../project-rights";
import { useProject } from "../use-project";
import { AttachmentGrid } from "./attachment-grid";
import { FilePager } from "./file-pager";
import { filterKnowledge, type KnowledgeFilter } from "./knowledge-filter";
import { useAttachmentSelection } from "./selection";
import { useAttachmentUploads } from "./uploads";

/** The files that every chat of a project can draw on. */
export function ProjectKnowledgeScreen() {
  const t = useText();
  const client = useQueryClient();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { project, permissions, query } = useProject(id);
  // False until the project has loaded, so the grid starts out read-only and without a dock.
  const mayChange = project !== undefined && projectRights(project, permissions).changeFiles;
  const files = project ? projectFiles(project) : [];

  const [filter, setFilter] = useState<KnowledgeFilter>("all");
  // `filter` is what the user chose and `value` is what applies. If the last image goes while
  // "images" is chosen, `value` falls back to "all" but `filter` stays, so the choice takes effect
  // again once images are back beside another kind.
  const { available, value, shown } = filterKnowledge(files, filter);
  const uploads = useAttachmentUploads({
    projectId: id,
    // An upload affects more than the project itself, so the project lists and the permissions are
    // refreshed too. Only the promise for the project is returned, so that is the one a caller can
    // wait for.
    onSettled: () => {
      refreshLists(client, projectKeys.lists());
      refreshLists(client, QO.ProjectPermissions(id).queryKey);
      return client.invalidateQueries({ queryKey: QO.ProjectById(id).queryKey });
    },
  });
  // One call deletes all the selected ids together, and its pending state marks their tiles.
  const removal = useMutationWithAlert(MO.ProjectAttachmentsDelete, "project.knowledge.removeFailed");
  // Receives the filtered files and not all of them, so that a file hidden by a chip can't be
  // deleted unseen.
  const selection = useAttachmentSelection({
    attachments: shown,
    isDeleting: removal.isPending,
    onDelete: (ids) => removal.mutate({ ids, projectId: id }),
  });

  // `indexOf` finds the file by identity, which works because filtering keeps the same objects.
  // Among a PDF, an image and a text, the "images" filter shows the image first, yet it opens with
  // index 1.
  return (
    <View className="flex-1 bg-background">
      <AttachmentGrid
        attachments={shown}
        screenTitle={t("project.knowledge.title")}
        uploads={uploads}
        selection={selection}
        readOnly={!mayChange}
        // The pages hold all files, whatever the filter shows.
        onOpen={(file) =>
          router.navigate({ pathname: "/project/[id]/file", params: { id, index: files.indexOf(file) } })
        }
        deleteTitle={t("project.knowledge.removeTitle")}
        deleteMessage={(count) => t("project.knowledge.removeMessage", { count })}
        query={query}
        failure={t("project.overview.loadFailed")}
        empty={
          <ListEmpty
            title={t("project.knowledge.emptyTitle")}
            description={t(mayChange ? "project.knowledge.emptyEditable" : "project.knowledge.emptyReadOnly")}
          />
        }
        ListHeaderComponent={
          available.length > 0 ? <FilterChips available={available} value={value} onChange={setFilter} /> : null
        }
      />
    </View>
  );
}

type FilterChipsProps = {
  /**
   * Either empty or "all" followed by at least two groups.
   */
  available: readonly KnowledgeFilter[];
  value: KnowledgeFilter;
  onChange: (value: KnowledgeFilter) => void;
};

/**
 * The translation key is built from the filter's name, so a new filter needs a text of the same
 * name.
 */
function FilterChips({ available, value, onChange }: FilterChipsProps) {
  const t = useText();
  return (
    <View className="flex-row flex-wrap gap-2 px-4 pt-1 pb-1">
      {available.map((filter) => (
        <Chip
          key={filter}
          label={t(`project.knowledge.filters.${filter}`)}
          isSelected={filter === value}
          onPress={() => onChange(filter)}
        />
      ))}
    </View>
  );
}

/** The same files, one a page. */
export function ProjectFileScreen() {
  const t = useText();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { project, query } = useProject(id);
  // Tests `drives` and not just the project, because FilePager reads its starting index once, when
  // it mounts, and needs the files by then. Until they are there, the placeholder stands in for
  // it.
  return (
    <View className="flex-1 bg-background">
      {project?.drives ? (
        <FilePager files={projectFiles(project)} missing={t("project.file.missing")} />
      ) : (
        <Placeholder
          query={query}
          failure={t("project.overview.loadFailed")}
          empty={<ListEmpty description={t("project.file.missing")} />}
        />
      )}
    </View>
  );
}
