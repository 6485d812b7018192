/*
 * Draws the top of a project's screen: name, description, notices, badges, instructions and the
 * choice between own and shared chats. The rights decide which badges and actions appear, and
 * every press goes to a handler of the parent, which also holds the selected tab. The only state
 * here is whether the description is long enough for a "read more" button, found by measuring it
 * once it is laid out.
 */
import Archive from "lucide-react-native/icons/archive";
import Layers from "lucide-react-native/icons/layers";
import Pencil from "lucide-react-native/icons/pencil";
import RefreshCw from "lucide-react-native/icons/refresh-cw";
import Users from "lucide-react-native/icons/users";
import { useState } from "react";
import { Pressable, useWindowDimensions, View } from "react-native";

import type { Project, ProjectChatTab } from "@/api/records";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import type { ProjectRights } from "../project-rights";
import { nameOf, symbolOf } from "../project-symbols";
import { Badge, Banner } from "./header-pieces";

type ProjectHeaderProps = {
  project: Project;
  rights: ProjectRights;
  /** How many chats each tab has. */
  counts: { my_threads: number; shared_threads: number };
  tab: ProjectChatTab;
  fileCount: number;
  /**
   * While true, the button for processing the files again shows a spinner and can't be pressed.
   */
  isReindexing: boolean;
  onTabChange: (tab: ProjectChatTab) => void;
  /**
   * Called from two places, the edit badge and the instructions, and both depend on rights.edit.
   */
  onEdit: () => void;
  onOpenDescription: () => void;
  onOpenFiles: () => void;
  onOpenMembers: () => void;
  onReindex: () => void;
};

/** The project's name, description and settings, above its chats. */
export function ProjectHeader({ project, rights, fileCount, isReindexing, ...props }: ProjectHeaderProps) {
  const t = useText();
  // Members may be missing. They then count as none, and the badge reads the same as for a single
  // member.
  const { description, systemPrompt, archived, members = [] } = project;
  // Description and instructions are chosen with a ternary, because && would pass on an empty
  // string as a bare child of the View, and React Native wants text inside Text.
  return (
    <View className="gap-4 px-5 pt-1 pb-2">
      <Text variant="title-1" weight="semibold" tone="default" role="heading">
        {`${symbolOf(project.symbol)} ${nameOf(project, t)}`}
      </Text>
      {description ? <Description text={description} onReadMore={props.onOpenDescription} /> : null}
      {archived && <Banner icon={Archive} message={t("projects.header.archivedBanner")} />}
      <View className="flex-row flex-wrap gap-2">
        <Badge icon={Layers} label={t("projects.header.files", { count: fileCount })} onPress={props.onOpenFiles} />
        {rights.seeMembers && (
          <Badge
            icon={Users}
            label={
              members.length > 1 ? t("projects.header.people", { count: members.length }) : t("projects.header.justYou")
            }
            onPress={props.onOpenMembers}
          />
        )}
        {rights.edit && <Badge icon={Pencil} label={t("common.edit")} onPress={props.onEdit} />}
      </View>
      {systemPrompt ? <Instructions text={systemPrompt} onEdit={rights.edit ? props.onEdit : undefined} /> : null}
      {rights.reindexFiles && (
        <Banner
          icon={RefreshCw}
          message={t("projects.header.filesChanged")}
          action={{ label: t("projects.header.reprocess"), isPending: isReindexing, onPress: props.onReindex }}
        />
      )}
      <ChatTabs
        // Nothing is shared in a private project. If shared chats are left, or on screen, both tabs stay in reach.
        hasTabs={rights.shareLink || props.counts.shared_threads > 0 || props.tab === "SHARED_THREADS"}
        {...props}
      />
    </View>
  );
}

/**
 * Both the cut of the text and the measurement below use this number, so they stay in step.
 */
const MOST_LINES = 3;
const LINE_HEIGHT = 21;

/**
 * Offers the full text once the shown part is about three lines high. At a font scale of 1 the
 * limit is 2.25 * 21 = 47.25: two lines of 21 make 42 and get no button, three make 63 and do. The
 * margin lets lines be up to a quarter lower than expected. The button appears beneath the text,
 * so it doesn't change the height that is measured.
 */
function Description({ text, onReadMore }: { text: string; onReadMore: () => void }) {
  const t = useText();
  const { fontScale } = useWindowDimensions();
  // False until the first layout, so the button appears only after the text has been measured.
  const [isLong, setLong] = useState(false);
  return (
    <View className="items-start gap-1">
      <Text
        variant="callout"
        tone="muted"
        numberOfLines={MOST_LINES}
        // Lines may be lower than the font scale says: Android enlarges large text less than small text.
        onLayout={({ nativeEvent }) =>
          setLong(nativeEvent.layout.height > (MOST_LINES - 0.75) * LINE_HEIGHT * fontScale)
        }
      >
        {text}
      </Text>
      {isLong && (
        <Pressable role="button" hitSlop={12} className="active:opacity-60" onPress={onReadMore}>
          <Text variant="subhead" weight="medium" tone="default">
            {t("projects.header.readMore")}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

const CARD = "gap-1 rounded-2xl bg-muted px-4 py-3";

/** Opens the form when it is pressed, if the user may edit the project. */
function Instructions({ text, onEdit }: { text: string; onEdit?: () => void }) {
  const t = useText();
  // Also names the button, so a screen reader says this heading instead of reading out the
  // instructions.
  const label = t("projects.header.customInstructions");
  const content = (
    <>
      <Text variant="footnote" weight="medium" tone="muted">
        {label}
      </Text>
      <Text variant="subhead" tone="default" numberOfLines={3}>
        {text}
      </Text>
    </>
  );
  // Without the right to edit, the same card is a plain view, so it isn't announced as a button
  // that does nothing.
  if (!onEdit) return <View className={CARD}>{content}</View>;
  return (
    <Pressable role="button" aria-label={label} className={cn(CARD, "active:opacity-70")} onPress={onEdit}>
      {content}
    </Pressable>
  );
}

/**
 * Picked from the header's props, so that the rest of them can be spread into the tabs without
 * repeating the types.
 */
type ChatTabsProps = Pick<ProjectHeaderProps, "counts" | "tab" | "onTabChange"> & { hasTabs: boolean };

function ChatTabs({ hasTabs, counts, tab, onTabChange }: ChatTabsProps) {
  const t = useText();
  // With a single list there is nothing to switch, so a heading without a count takes the place of
  // the tabs.
  if (!hasTabs) {
    return (
      <Text variant="footnote" weight="semibold" tone="muted" role="heading">
        {t("projects.header.chats")}
      </Text>
    );
  }
  // The constant type keeps each value a literal, which onTabChange requires.
  const tabs = [
    { value: "MY_THREADS", label: t("projects.header.chats"), count: counts.my_threads },
    { value: "SHARED_THREADS", label: t("projects.header.shared"), count: counts.shared_threads },
  ] as const;
  return (
    <View role="tablist" className="flex-row rounded-xl bg-muted p-1">
      {tabs.map(({ value, label, count }) => {
        // The selected tab comes from the parent, so a press changes nothing here until the parent
        // passes the new one. Pressing the active tab calls onTabChange as well.
        const isActive = value === tab;
        return (
          <Pressable
            key={value}
            role="tab"
            aria-selected={isActive}
            hitSlop={{ top: 4, bottom: 4 }}
            className={cn("flex-1 items-center rounded-lg py-2 active:opacity-70", isActive && "bg-background")}
            onPress={() => onTabChange(value)}
          >
            <Text variant="subhead" weight={isActive ? "medium" : "regular"} tone={isActive ? "default" : "muted"}>
              {`${label} ${count}`}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}
