/*
 * Shows one project as a paged list of its chats, with the project's details as the list's header
 * and the menus and sheets drawn beside it. The outer component reads the id from the route and
 * draws a placeholder until there is a project, so the inner one can rely on having it. There the
 * chosen tab picks the query that fills the list, and a held row is handed to the chat menu. The
 * header and the options menu open the same edit form, and a successful save closes it.
 */
import { useInfiniteQuery, useQueryClient } from "@tanstack/react-query";
import { router, Stack, useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";

import { useWithChanges } from "@/api/chat-changes";
import { MO } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import { projectKeys, QO } from "@/api/queries";
import type { Project, ProjectChatTab, ProjectPermission } from "@/api/records";
import { showAlert } from "@/design/dialogs/show-alert";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList, Placeholder } from "@/design/lists/paged-list";
import { useText } from "@/i18n";
import { useNow } from "@/utils/clock";

import { projectChatAddress } from "../addresses";
import { ProjectFormSheet } from "../details/project-form-sheet";
import { forgetDetails } from "../details/unsaved-details";
import { projectFiles } from "../project-files";
import { projectRights } from "../project-rights";
import { nameOf } from "../project-symbols";
import { useRefetchOnFocus } from "../use-refetch-on-focus";
import { useProject } from "../use-project";
import { ProjectChatRow } from "./project-chat-row";
import { ProjectDescriptionSheet } from "./project-description-sheet";
import { ProjectHeader } from "./project-header";
import { ProjectOptions } from "./project-options";
import { useChatMenu } from "./use-chat-menu";

/**
 * Stands in for the counts until one of the two tabs has a response.
 */
const NO_CHATS = { my_threads: 0, shared_threads: 0 };

export function ProjectScreen() {
  const t = useText();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { project, permissions, query } = useProject(id);
  useRefetchOnFocus(projectKeys.chats(id));
  return (
    <View className="flex-1 bg-background">
      {project ? (
        <Overview project={project} permissions={permissions} />
      ) : (
        <>
          {/* Takes the project's title and buttons out of the header if the project is lost while it is open. */}
          <Stack.Screen options={{ title: t("app.titles.project"), headerTitle: undefined, headerRight: undefined }} />
          <Placeholder query={query} failure={t("project.overview.loadFailed")} />
        </>
      )}
    </View>
  );
}

/**
 * The permissions can be undefined while the project is already there, so the rights have to be
 * worked out without them too.
 */
type OverviewProps = { project: Project; permissions: ProjectPermission | undefined };

function Overview({ project, permissions }: OverviewProps) {
  const t = useText();
  const client = useQueryClient();
  const { id } = project;
  const rights = projectRights(project, permissions);
  const [tab, setTab] = useState<ProjectChatTab>("MY_THREADS");
  // Holds which of the two sheets is open, so opening one replaces the other.
  const [sheet, setSheet] = useState<"description" | "edit" | null>(null);
  const closeSheet = () => setSheet(null);
  // The tab is part of the query, so switching it switches the list to other data. The list
  // component below gets the key from this same object, which keeps it on the query that is being
  // shown.
  const list = useWithChanges(QOI.ProjectChats(id, tab));
  const query = useInfiniteQuery(list);
  const otherTab = tab === "MY_THREADS" ? "SHARED_THREADS" : "MY_THREADS";
  // Being disabled, this query doesn't fetch by itself: it reads what the cache holds for the
  // other tab. Without data its `dataUpdatedAt` is 0, so it loses the comparison below. For
  // example, if the open tab was loaded at 400 and the other at 1000, the counts come from the
  // other until the open tab is refetched.
  const other = useInfiniteQuery({ ...QOI.ProjectChats(id, otherTab), enabled: false });
  /** Every response counts the chats of both tabs, so the newer one is right. */
  const newest = other.dataUpdatedAt > query.dataUpdatedAt ? other : query;
  // One time is passed to all rows, so their ages are measured from the same moment.
  const now = useNow();
  // Empty while the first page loads as well as for a tab without chats. In both cases the options
  // get `hasChats` as false and leave out the row that deletes all chats.
  const chats = query.data?.threads ?? [];
  const menu = useChatMenu(project, permissions);
  // The callback runs on success. A failed save shows its alert and leaves the sheet open with the
  // unsaved details, which are kept under the same id that the form gets as `draftKey`.
  const save = useMutationWithAlert(MO.ProjectUpdate, "project.overview.saveFailed", () => {
    forgetDetails(id);
    closeSheet();
  });
  // The request can succeed without starting anything. A status other than "STARTED" is therefore
  // reported to the user, who would otherwise see no effect.
  const reindex = useMutationWithAlert(MO.ProjectReindex, "project.overview.reindexFailed", ({ status }) => {
    if (status !== "STARTED") showAlert({ title: t("project.overview.alreadyUpToDate") });
  });

  function openForm() {
    // Another member may have changed the details since they were loaded.
    void client.invalidateQueries({ queryKey: QO.ProjectById(id).queryKey });
    // The form opens at once with the details at hand, without waiting for the refetch.
    setSheet("edit");
  }

  // The edit form submits just the changed fields, so a save doesn't send back old values for
  // fields that another member may have edited meanwhile. `id` comes after the spread, so nothing
  // in `changed` can replace it.
  return (
    <>
      <ProjectOptions project={project} rights={rights} hasChats={chats.length > 0} onEdit={openForm} />
      <PagedList
        className="flex-1"
        query={query}
        queryKey={list.queryKey}
        items={chats}
        keyExtractor={(chat) => chat.id}
        renderItem={({ item }) => (
          <ProjectChatRow
            chat={item}
            now={now}
            onOpen={(chatId) => router.navigate(projectChatAddress(id, { chatId }))}
            onHold={menu.openMenu}
          />
        )}
        ListHeaderComponent={
          <ProjectHeader
            project={project}
            rights={rights}
            counts={newest.data?.counts ?? NO_CHATS}
            tab={tab}
            fileCount={projectFiles(project).length}
            isReindexing={reindex.isPending}
            onTabChange={setTab}
            onEdit={openForm}
            onOpenDescription={() => setSheet("description")}
            onOpenFiles={() => router.navigate({ pathname: "/project/[id]/knowledge", params: { id } })}
            onOpenMembers={() => router.navigate({ pathname: "/project/[id]/members", params: { id } })}
            onReindex={() => reindex.mutate({ path: { id }, body: { id } })}
          />
        }
        empty={
          <ListEmpty
            className="pt-12"
            description={tab === "MY_THREADS" ? t("project.overview.noChats") : t("project.overview.noSharedChats")}
          />
        }
        contentContainerClassName="pb-safe-offset-4"
      />
      {menu.overlays}
      <ProjectDescriptionSheet
        name={nameOf(project, t)}
        description={project.description ?? ""}
        isPresented={sheet === "description"}
        onDismiss={closeSheet}
      />
      <ProjectFormSheet
        draftKey={id}
        title={t("project.overview.editProjectDetails")}
        submitLabel={t("common.save")}
        initial={project}
        isPresented={sheet === "edit"}
        isPending={save.isPending}
        onDismiss={closeSheet}
        onSubmit={(_details, changed) => save.mutate({ ...changed, id })}
      />
    </>
  );
}
