import { Pressable, View, type GestureResponderEvent } from "react-native";

import type { ProjectMember } from "@/api/records";
import { cn } from "@/design/text/cn";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useText } from "@/i18n";

export const displayName = ({ name, email }: ProjectMember) => name || email;
export const isInvited = ({ status }: ProjectMember) => status === "PENDING";

const LAYOUT = "min-h-15 flex-row items-center gap-3 px-5 py-2";

type MemberRowProps = {
  member: ProjectMember;
  /** For a member who can be changed. */
  onPress?: (event: GestureResponderEvent) => void;
};

export function MemberRow({ member, onPress }: MemberRowProps) {
  const t = useText();
  const { email, role } = member;
  const content = (
    <>
      <Avatar name={displayName(member)} />
      <View className="min-w-0 flex-1">
        <Text variant="body" tone="default" numberOfLines={1}>
          {displayName(member)}
        </Text>
        <Text variant="footnote" tone="muted" numberOfLines={1}>
          {isInvited(member) ? t("project.members.invited", { email }) : email}
        </Text>
      </View>
      <Text variant="footnote" tone="muted" className="shrink-0">
        {t(`project.roles.${role}`)}
      </Text>
    </>
  );
  if (!onPress) {
    return (
      <View accessible className={LAYOUT}>
        {content}
      </View>
    );
  }
  return (
    <Pressable role="button" className={cn(LAYOUT, "active:bg-accent")} onPress={onPress}>
      {content}
    </Pressable>
  );
}

/** The first letter of a name, which may be an emoji. */
const initialOf = (name: string) => [...name.trim()][0]?.toUpperCase() ?? "?";

const Avatar = ({ name }: { name: string }) => (
  <View className="size-9 shrink-0 items-center justify-center rounded-full bg-muted" aria-hidden>
    <Text variant="subhead" weight="medium" tone="default" maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}>
      {initialOf(name)}
    </Text>
  </View>
);
