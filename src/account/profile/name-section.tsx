import { useState } from "react";
import { View } from "react-native";

import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { showFailure } from "@/design/dialogs/show-failure";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { Text, TextInput } from "@/design/text/text";
import { useText } from "@/i18n";

import { NAME_MAX_LENGTH } from "../account-rules";

/** `name` is the saved one, which another device may change while it is shown. */
export function NameSection({ name }: { name: string }) {
  const t = useText();
  /** Undefined until the user has typed or tried to save, so that an untouched field shows no error. */
  const [typed, setTyped] = useState<string>();
  const [isSaving, setSaving] = useState(false);
  const value = typed ?? name;
  const isEmpty = value.trim() === "";

  async function save() {
    setTyped(value);
    if (isEmpty || isSaving) return;
    setSaving(true);
    try {
      await useAuth.getState().updateName(value);
      setTyped((current) => (current === value ? undefined : current));
    } catch (failure) {
      showFailure("account.profile.updateNameFailed", failure);
    }
    setSaving(false);
  }

  return (
    <Section title={t("account.profile.name")}>
      <View>
        <Row
          trailing={
            value.trim() !== name && (
              <Button
                label={t("common.save")}
                variant="ghost"
                size="sm"
                disabled={isEmpty}
                isLoading={isSaving}
                onPress={() => void save()}
              />
            )
          }
        >
          <TextInput
            aria-label={t("account.profile.name")}
            placeholder={t("account.profile.namePlaceholder")}
            className="min-h-12 min-w-0 flex-1"
            autoCapitalize="words"
            autoComplete="name"
            maxLength={NAME_MAX_LENGTH}
            returnKeyType="done"
            value={value}
            onChangeText={setTyped}
            onSubmitEditing={() => void save()}
          />
        </Row>
        {typed !== undefined && isEmpty && (
          <Text variant="footnote" tone="destructive" className="px-4 pb-3" accessibilityLiveRegion="polite">
            {t("account.profile.nameEmpty")}
          </Text>
        )}
      </View>
    </Section>
  );
}
