import LogOut from "lucide-react-native/icons/log-out";
import { useState } from "react";
import { ScrollView, View } from "react-native";

import { useBackend } from "@/api/server-url";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { Row, RowLabel } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { IS_INTERNAL_BUILD } from "@/platform/settings";
import { analytics } from "@/utils/analytics";

import { AccountMark } from "../account-avatar";
import { useAccountIdentity, useUserField } from "../account-identity";
import { startSignOut } from "../sign-out";
import { UsageLimits } from "../usage-meters";
import { AboutSection } from "./about-section";
import { AppSection } from "./app-section";

export function SettingsScreen() {
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="pt-2 pb-safe">
      <AccountHeader />
      <UsageLimits />
      <AppSection />
      <ChatSection />
      {IS_INTERNAL_BUILD && <BackendSection />}
      <AboutSection />
      <LogOutSection />
    </ScrollView>
  );
}

/** The signed-in user, with a link to the profile. */
export function AccountHeader() {
  const { name } = useAccountIdentity();
  const email = useUserField("email");
  return (
    <Section>
      <Row href="/(settings)/profile">
        <AccountMark size={48} variant="disc" />
        <View className="min-w-0 flex-1 py-3.5">
          <Text variant="body" weight="medium" tone="default" numberOfLines={1}>
            {name}
          </Text>
          {email !== "" && email !== name && (
            <Text variant="subhead" tone="muted" numberOfLines={1}>
              {email}
            </Text>
          )}
        </View>
      </Row>
    </Section>
  );
}

export function ChatSection() {
  const t = useText();
  return (
    <Section title={t("settings.chat")}>
      <Row label={t("settings.sharedChats")} href="/(settings)/shared-chats" />
      <Row label={t("settings.sharedCrafts")} href="/(settings)/shared-crafts" />
    </Section>
  );
}

export function BackendSection() {
  const t = useText();
  const url = useBackend((backend) => backend.url);
  return (
    <Section title={t("settings.backend")}>
      <Row label={t("settings.backend")} value={url ?? t("settings.backendProduction")} href="/(settings)/backend" />
    </Section>
  );
}

export function LogOutSection() {
  const t = useText();
  const [isAsking, setAsking] = useState(false);

  function logOut() {
    setAsking(false);
    // Before the sign-out, so that the event is sent with the user's id.
    analytics.track({ name: "sign_out" });
    void startSignOut();
  }

  return (
    <>
      <Section>
        <Row onPress={() => setAsking(true)}>
          <Icon icon={LogOut} className="size-5 text-foreground" />
          <RowLabel label={t("settings.logOut")} />
        </Row>
      </Section>
      <ConfirmDialog
        visible={isAsking}
        destructive
        title={t("settings.logOutTitle")}
        message={t("settings.logOutMessage")}
        confirmLabel={t("settings.logOut")}
        onConfirm={logOut}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
