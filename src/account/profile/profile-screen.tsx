import { useEffect, useState } from "react";
import { ScrollView } from "react-native";

import { useAuth } from "@/api/session";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { useText } from "@/i18n";

import { useUserField } from "../account-identity";
import { DisclosureRow } from "./disclosure-row";
import { EmailSheet } from "./email-sheet";
import { NameSection } from "./name-section";
import { PasswordRow } from "./password-row";

export function ProfileScreen() {
  const t = useText();
  const name = useUserField("displayName");
  const email = useUserField("email");
  const [isEmailSheetOpen, setEmailSheetOpen] = useState(false);
  useEffect(() => void useAuth.getState().reloadUser(), []);
  return (
    <>
      <ScrollView
        className="flex-1 bg-background"
        contentContainerClassName="pt-4 pb-safe"
        keyboardShouldPersistTaps="handled"
      >
        <NameSection name={name} />
        <Section title={t("settings.account")}>
          <DisclosureRow label={t("account.profile.email")} value={email} onPress={() => setEmailSheetOpen(true)} />
          <PasswordRow email={email} />
        </Section>
        <Section title={t("account.profile.manageAccount")}>
          <Row tone="destructive" label={t("account.profile.deleteAccount")} href="/(settings)/delete-account" />
        </Section>
      </ScrollView>
      <EmailSheet name={name} email={email} isPresented={isEmailSheetOpen} onDismiss={() => setEmailSheetOpen(false)} />
    </>
  );
}
