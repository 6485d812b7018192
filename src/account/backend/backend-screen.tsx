/*
 * Shows the production server as a row and any other server as a typed address. The current choice
 * comes from `useBackend`, where a `url` of null stands for production. Both ways end in
 * `switchTo`, which signs the user out and then stores the choice; a typed address has to pass
 * `backendAddressOf` first.
 */
import Check from "lucide-react-native/icons/check";
import { useState } from "react";
import { ScrollView, View } from "react-native";

import { useBackend } from "@/api/server-url";
import { Button } from "@/design/controls/button";
import { TextField } from "@/design/controls/text-field";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { VEXOR_BASE_URL } from "@/platform/settings";
import { selectedState } from "@/platform/interaction/accessibility-props";

import { startSignOut } from "../sign-out";
import { backendAddressOf } from "./backend-address";

/** Lets the user of an internal build choose another server, where they have to sign in again. */
export function BackendScreen() {
  const t = useText();
  const { url, setUrl } = useBackend();
  // Only the first value is taken from `url`, so the field keeps what was typed when the server
  // changes.
  const [text, setText] = useState(url ?? "");
  const [isRefused, setRefused] = useState(false);
  const isProduction = url === null;

  // Null selects production. The address is stored only after the sign-out has resolved; if that
  // rejects, the server stays the same.
  function switchTo(address: string | null) {
    // Signs out first, so that no data of this user are sent to the other server.
    void startSignOut().then(() => setUrl(address));
  }

  // The keyboard's go key leads here even while the button is disabled, so an empty field can
  // arrive and is refused with the error.
  function switchToCustom() {
    const address = backendAddressOf(text);
    setRefused(address === undefined);
    if (address !== undefined) switchTo(address);
  }

  return (
    <ScrollView
      className="flex-1 bg-background"
      contentContainerClassName="pt-4 pb-safe-offset-4"
      keyboardShouldPersistTaps="handled"
    >
      <Section>
        <Row
          label={t("settings.backendProduction")}
          description={VEXOR_BASE_URL}
          {...selectedState(isProduction)}
          disabled={isProduction}
          trailing={isProduction && <Icon icon={Check} className="size-5 text-foreground" />}
          onPress={() => switchTo(null)}
        />
      </Section>
      <View className="gap-4 px-5">
        <TextField
          label={t("settings.backendCustom")}
          placeholder={VEXOR_BASE_URL}
          error={isRefused ? t("settings.backendInvalidUrl") : undefined}
          keyboardType="url"
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="go"
          value={text}
          onChangeText={setText}
          onSubmitEditing={switchToCustom}
        />
        <Button
          label={t("settings.backendSwitch")}
          disabled={text.trim() === "" || text.trim() === url}
          onPress={switchToCustom}
        />
        <Text variant="footnote" tone="muted">
          {t("settings.backendDescription")}
        </Text>
      </View>
    </ScrollView>
  );
}
