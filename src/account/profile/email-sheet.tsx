import { useMutation } from "@tanstack/react-query";
import { useState } from "react";
import { View } from "react-native";

import { MO, withCallbacks } from "@/api/mutations";
import { Button } from "@/design/controls/button";
import { ButtonRow } from "@/design/controls/button-row";
import { TextField } from "@/design/controls/text-field";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { showAlert } from "@/design/dialogs/show-alert";
import { showFailure } from "@/design/dialogs/show-failure";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { EMAIL_PATTERN } from "../account-rules";

type EmailFormProps = { name: string; email: string; onDismiss: () => void };

export function EmailSheet({ isPresented, ...form }: EmailFormProps & { isPresented: boolean }) {
  const t = useText();
  return (
    <BottomSheet
      isOpen={isPresented}
      size="content"
      label={t("account.profile.updateEmailTitle")}
      onClose={form.onDismiss}
    >
      <EmailForm {...form} />
    </BottomSheet>
  );
}

function EmailForm({ name, email, onDismiss }: EmailFormProps) {
  const t = useText();
  /** Undefined until the user has typed or tried to send, so that an untouched field shows no error. */
  const [typed, setTyped] = useState<string>();
  const [wasBlurred, setBlurred] = useState(false);
  // These callbacks also run when the sheet was closed meanwhile, unlike those of `mutate`.
  const { mutate, isPending } = useMutation(
    withCallbacks(MO.EmailVerification, {
      onSuccess: () =>
        showAlert({ title: t("account.profile.checkEmail"), message: t("account.profile.verifyNewEmail") }),
      onError: (failure) => showFailure("account.profile.updateEmailFailed", failure),
    }),
  );
  const newEmail = (typed ?? "").trim();
  const isValid = EMAIL_PATTERN.test(newEmail);

  function send() {
    setTyped(typed ?? "");
    if (isValid && !isPending) mutate({ body: { name, newEmail } }, { onSuccess: onDismiss });
  }

  return (
    <View className="gap-4 px-5 pt-3 pb-4">
      <View className="gap-1.5">
        <Text role="heading" variant="body" weight="semibold" tone="default">
          {t("account.profile.updateEmailTitle")}
        </Text>
        <Text variant="subhead" tone="muted">
          {t("account.profile.updateEmailDescription", { email })}
        </Text>
      </View>
      <TextField
        aria-label={t("account.profile.newEmail")}
        placeholder={t("account.profile.newEmailPlaceholder")}
        error={wasBlurred && typed !== undefined && !isValid ? t("account.profile.invalidEmail") : undefined}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        returnKeyType="send"
        value={typed ?? ""}
        onChangeText={setTyped}
        onBlur={() => setBlurred(true)}
        onSubmitEditing={send}
      />
      <ButtonRow>
        <Button variant="secondary" label={t("common.cancel")} disabled={isPending} onPress={onDismiss} />
        <Button label={t("account.profile.sendLink")} disabled={!isValid} isLoading={isPending} onPress={send} />
      </ButtonRow>
    </View>
  );
}
