/*
 * Lists the user's projects with a search field and filters, and starts the creation, archiving,
 * copying and sharing of them. Search text and filter together choose the query whose pages the
 * list shows. Holding a row stores it in held, which opens the menu; its archive row stores the
 * project in toArchive, which opens the confirmation, and only a confirmed one is archived. The
 * form for a new project is steered by isCreating in the same way.
 */
import { useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { router, Stack } from "expo-router";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import Mail from "lucide-react-native/icons/mail";
import { useState } from "react";
import { Pressable, ScrollView, View } from "react-native";

import { MO } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import { projectKeys, QO } from "@/api/queries";
import type { Project, ProjectFilter } from "@/api/records";
import { Chip } from "@/design/controls/chip";
import { SearchField } from "@/design/controls/search-field";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { BackToChatButton } from "@/design/header/back-to-chat";
import { HeaderButton } from "@/design/header/header-button";
import { ICONS } from "@/design/header/icons";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList } from "@/design/lists/paged-list";
import { HoldMenu, type HoldMenuProps } from "@/design/panels/hold-menu";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { CLOSE_KEYBOARD_ON_DRAG } from "@/platform/interaction/drag-keyboard";
import { useNow } from "@/utils/clock";
import { useDebounced } from "@/utils/use-debounced";

import { projectAddress } from "../addresses";
import { ProjectFormSheet } from "../details/project-form-sheet";
import { forgetDetails, forgetDetailsIfCreated } from "../details/unsaved-details";
import { copyProjectLink, shareProjectLink, useProjectActions } from "../project-actions";
import { isOpenInvitation, listedProjectRights } from "../project-rights";
import { useRefetchOnFocus } from "../use-refetch-on-focus";
import { ProjectRow, type HeldProject } from "./project-row";

/**
 * The chips appear in this order. Each value is also the end of a translation key, so a new filter
 * needs a text under projects.filters.
 */
const PROJECT_FILTERS: readonly ProjectFilter[] = ["ALL", "MY", "SHARED", "PUBLISHED", "ARCHIVED"];

export function ProjectsScreen() {
  const t = useText();
  const [text, setText] = useState("");
  // Trimmed before the delay, so "tide" and "tide " are the same search and spaces alone are none.
  // The field itself keeps what was typed.
  const searchQuery = useDebounced(text.trim());
  const [filter, setFilter] = useState<ProjectFilter>("ALL");
  // Kept in a variable because the list below needs the key of exactly the query that is shown.
  const list = QOI.Projects({ filter, searchQuery });
  const query = useInfiniteQuery(list);
  // The key of the invitations goes along with that of the lists, since InvitationsRow shows them
  // on this screen.
  useRefetchOnFocus(projectKeys.lists(), QO.ProjectInvitations.queryKey);
  // One value for all rows, so that their ages are counted to the same moment.
  const now = useNow();
  const [isCreating, setCreating] = useState(false);
  // The held row with the place of its menu; null means that no menu is open.
  const [held, setHeld] = useState<HeldProject | null>(null);
  // Holds the whole choice: undefined keeps the dialog closed, and a project both opens it and
  // says what to archive.
  const [toArchive, setToArchive] = useState<Project>();
  const actions = useProjectActions();
  const create = useMutationWithAlert(MO.ProjectCreate, "projects.createFailed", ({ id }) => {
    // The typed details are dropped even if the form was closed meanwhile, since the project now
    // exists. The key must be the draftKey that the form below gets.
    forgetDetails("new");
    // A user who has closed the form is busy with something else by now.
    if (isCreating) router.push(projectAddress(id));
    // Changes nothing if the user has already closed the form.
    setCreating(false);
  });

  function openForm() {
    // Comes before the form is shown. It gets the projects loaded under the current filter and
    // search, or an empty array if there are none yet.
    forgetDetailsIfCreated(query.data ?? []);
    setCreating(true);
  }

  // The text for an empty list depends on the delayed searchQuery, not on the field, so it changes
  // together with the results and not at each key.
  return (
    <View className="flex-1 bg-background">
      <BackToChatButton />
      <Stack.Screen
        options={{
          headerRight: () => <HeaderButton icon={ICONS.add} label={t("projects.newProject")} onPress={openForm} />,
        }}
      />
      <SearchField
        className="mx-5 mt-1 mb-2"
        placeholder={t("projects.searchPlaceholder")}
        value={text}
        onChangeText={setText}
      />
      <PagedList
        className="flex-1"
        query={query}
        queryKey={list.queryKey}
        items={query.data ?? []}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <ProjectRow project={item} now={now} onHold={setHeld} />}
        ListHeaderComponent={
          <>
            <InvitationsRow />
            <Filters value={filter} onChange={setFilter} />
          </>
        }
        failure={t("projects.loadFailed")}
        empty={<ListEmpty description={searchQuery ? t("projects.noSearchResults") : t("projects.empty")} />}
        contentContainerClassName="pb-safe-offset-4"
        {...CLOSE_KEYBOARD_ON_DRAG}
      />
      <ProjectMenu held={held} actions={actions} onArchive={setToArchive} onClose={() => setHeld(null)} />
      <ConfirmDialog
        visible={toArchive !== undefined}
        destructive
        title={t("projects.archiveTitle")}
        message={t("projects.archiveMessage")}
        confirmLabel={t("projects.archive")}
        onConfirm={() => {
          // This only asks for a new render. In this closure toArchive still holds the project, so
          // the next line can read its id.
          setToArchive(undefined);
          // The check is for the type as well: the dialog shows only while a project is set.
          if (toArchive) actions.archive(toArchive.id);
        }}
        onCancel={() => setToArchive(undefined)}
      />
      <ProjectFormSheet
        draftKey="new"
        title={t("projects.newProject")}
        submitLabel={t("projects.create")}
        isPresented={isCreating}
        isPending={create.isPending}
        onDismiss={() => setCreating(false)}
        onSubmit={(details) => create.mutate(details)}
      />
    </View>
  );
}

/** Shows while the user has open invitations. */
function InvitationsRow() {
  const t = useText();
  // While the invitations load, or if they can't be loaded, the list is empty and the row stays
  // away without an error.
  const { data: invitations = [] } = useQuery(QO.ProjectInvitations);
  // The query may hold invitations that are no longer open, so its length can't serve as the
  // count.
  const count = invitations.filter(isOpenInvitation).length;
  if (count === 0) return null;
  return (
    <Pressable
      role="button"
      className="mx-5 mb-3 min-h-12 flex-row items-center gap-3 rounded-xl bg-muted px-4 py-2 active:bg-accent"
      onPress={() => router.navigate("/project/invitations")}
    >
      <Icon icon={Mail} className="size-4.5 text-muted-foreground" />
      <Text variant="subhead" weight="medium" tone="default" className="flex-1">
        {t("projects.invitations", { count })}
      </Text>
      <Icon icon={ChevronRight} className="size-4 text-muted-foreground" />
    </Pressable>
  );
}

type FiltersProps = { value: ProjectFilter; onChange: (filter: ProjectFilter) => void };

function Filters({ value, onChange }: FiltersProps) {
  const t = useText();
  // The search field may still have the keyboard up. With "handled", a tap on a chip then selects
  // it at once, instead of just closing the keyboard.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      className="grow-0"
      contentContainerClassName="gap-2 px-5 pb-2"
    >
      {PROJECT_FILTERS.map((filter) => (
        <Chip
          key={filter}
          label={t(`projects.filters.${filter}`)}
          isSelected={filter === value}
          onPress={() => onChange(filter)}
        />
      ))}
    </ScrollView>
  );
}

type ProjectMenuProps = {
  held: HeldProject | null;
  actions: ReturnType<typeof useProjectActions>;
  onArchive: (project: Project) => void;
  onClose: () => void;
};

function ProjectMenu({ held, actions, onArchive, onClose }: ProjectMenuProps) {
  const t = useText();

  // Builds the rows anew for the held project. A row that the user has no right to becomes a falsy
  // entry rather than being left out, which the type of rows allows.
  function rowsFor(project: Project): HoldMenuProps["rows"] {
    const { id, name } = project;
    // The rights are worked out from the project as the list holds it; no details are loaded for
    // the menu.
    const rights = listedProjectRights(project);
    // Making a copy depends on none of these rights, so that row is there for every project.
    return [
      rights.shareLink && {
        icon: "link",
        label: t("projects.copyLink"),
        onPress: () => copyProjectLink(id),
      },
      rights.shareLink && {
        icon: "share",
        label: t("common.share"),
        onPress: () => shareProjectLink(id),
      },
      { icon: "copy", label: t("projects.makeACopy"), onPress: () => actions.fork(id, name) },
      rights.archive && {
        icon: "archive",
        label: t("projects.archive"),
        destructive: true,
        // Archives nothing yet: the screen asks for confirmation first.
        onPress: () => onArchive(project),
      },
    ];
  }

  // Stays mounted with no anchor and no rows while nothing is held, so opening and closing is a
  // change of props.
  return <HoldMenu anchor={held} rows={held ? rowsFor(held.project) : []} onClose={onClose} />;
}
