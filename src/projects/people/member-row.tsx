/*
 * Draws one member of a project as a list row with an initial, name, email and role, and provides
 * the two small helpers for name and status that the members screen also uses.
 */
import { View, type GestureResponderEvent } from "react-native";

import type { ProjectMember } from "@/api/records";
import { ListRow } from "@/design/lists/list-row";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useText } from "@/i18n";

/**
 * Uses `||`, not `??`, so an empty name also falls back to the email.
 */
export const displayName = ({ name, email }: ProjectMember) => name || email;
export const isInvited = ({ status }: ProjectMember) => status === "PENDING";

type MemberRowProps = {
  member: ProjectMember;
  /** For a member who can be changed. */
  onPress?: (event: GestureResponderEvent) => void;
};

export function MemberRow({ member, onPress }: MemberRowProps) {
  const t = useText();
  const { email, role } = member;
  return (
    <ListRow
      isWrapping
      className="min-h-14"
      icon={<Avatar name={displayName(member)} />}
      title={displayName(member)}
      detail={isInvited(member) ? t("project.members.invited", { email }) : email}
      trailing={t(`project.roles.${role}`)}
      onPress={onPress}
    />
  );
}

/** The first letter of a name, which may be an emoji. */
const initialOf = (name: string) => [...name.trim()][0]?.toUpperCase() ?? "?";

/**
 * Hidden from screen readers, since the row's title already gives the name. The initial is taken
 * by code point: " ann" gives "A", an emoji isn't cut in half, and a blank name gives "?".
 */
const Avatar = ({ name }: { name: string }) => (
  <View className="size-9 shrink-0 items-center justify-center rounded-full bg-muted" aria-hidden>
    <Text variant="subhead" weight="medium" tone="default" maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}>
      {initialOf(name)}
    </Text>
  </View>
);
