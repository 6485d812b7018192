/*
 * Invites one person to a project by email address, with a role picked from two chips. The text is
 * checked as it changes, and the send key and the button both lead to the same function.
 */
import { useState } from "react";
import { View } from "react-native";

import { EMAIL_PATTERN } from "@/account/account-rules";
import { MO } from "@/api/mutations";
import { Button } from "@/design/controls/button";
import { Chip } from "@/design/controls/chip";
import { TextField } from "@/design/controls/text-field";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { useText } from "@/i18n";

/**
 * The single source for the chips and the type below: a role added here appears in both, and also
 * needs a text under `project.roles`.
 */
const ROLES = ["VIEWER", "EDITOR"] as const;
type InvitedRole = (typeof ROLES)[number];

export function InviteField({ projectId }: { projectId: string }) {
  const t = useText();
  const [text, setText] = useState("");
  const [role, setRole] = useState<InvitedRole>("VIEWER");
  // Holds the error back until the user has left the field once, so a half-typed address isn't
  // marked as wrong.
  const [wasBlurred, setBlurred] = useState(false);
  // Spaces around an address don't make it invalid, and they aren't sent.
  const email = text.trim();
  const isValid = EMAIL_PATTERN.test(email);

  // Runs on success, so a failed invitation keeps the typed address for another try. The role
  // stays selected for the next one.
  const invitation = useMutationWithAlert(MO.ProjectMemberInvite, "project.members.inviteFailed", () => {
    setText("");
    setBlurred(false);
  });

  function invite() {
    // The send key isn't disabled as the button is, so this check keeps invalid addresses and
    // second requests out.
    if (!isValid || invitation.isPending) return;
    invitation.mutate({ body: { projectId, invitations: { type: "EMAILS", emails: [email], role } } });
  }

  return (
    <View className="gap-3">
      <TextField
        aria-label={t("project.members.invitePlaceholder")}
        placeholder={t("project.members.invitePlaceholder")}
        error={wasBlurred && email !== "" && !isValid ? t("project.members.invalidEmail") : undefined}
        keyboardType="email-address"
        inputMode="email"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        returnKeyType="send"
        editable={!invitation.isPending}
        value={text}
        onChangeText={setText}
        onBlur={() => setBlurred(true)}
        onSubmitEditing={invite}
      />
      <View className="flex-row flex-wrap items-center gap-2">
        {ROLES.map((each) => (
          <Chip
            key={each}
            label={t(`project.roles.${each}`)}
            isSelected={each === role}
            onPress={() => setRole(each)}
          />
        ))}
        <Button
          className="ml-auto"
          size="sm"
          label={t("project.members.invite")}
          disabled={!isValid}
          isLoading={invitation.isPending}
          onPress={invite}
        />
      </View>
    </View>
  );
}
