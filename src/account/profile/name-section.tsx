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

/** `name` is the saved one. */
export function NameSection({ name }: { name: string }) {
  const t = useText();
  const [value, setValue] = useState(name);
  /** The empty field of an account without a name shows no error before the user has changed it. */
  const [isTouched, setTouched] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const isEmpty = value.trim() === "";

  function change(text: string) {
    setValue(text);
    setTouched(true);
  }

  async function save() {
    setTouched(true);
    if (isEmpty || isSaving) return;
    setSaving(true);
    try {
      await useAuth.getState().updateName(value);
      setValue((current) => (current === value ? value.trim() : current));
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
            onChangeText={change}
            onSubmitEditing={() => void save()}
          />
        </Row>
        {isTouched && isEmpty && (
          <Text variant="footnote" tone="destructive" className="px-4 pb-3" accessibilityLiveRegion="polite">
            {t("account.profile.nameEmpty")}
          </Text>
        )}
      </View>
    </Section>
  );
}
