import { useState } from "react";

import { useAuth } from "@/api/session";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { showAlert } from "@/design/dialogs/show-alert";
import { showFailure } from "@/design/dialogs/show-failure";
import { useText } from "@/i18n";

import { DisclosureRow } from "./disclosure-row";

/** Always shown, also for accounts without a password. */
const HIDDEN_PASSWORD = "••••••••";

export function PasswordRow({ email }: { email: string }) {
  const t = useText();
  const [isAsking, setAsking] = useState(false);
  const [isSending, setSending] = useState(false);

  async function sendLink() {
    setAsking(false);
    setSending(true);
    try {
      await useAuth.getState().sendPasswordReset(email);
      showAlert({ title: t("account.profile.checkEmail"), message: t("account.profile.resetLinkSent") });
    } catch (failure) {
      showFailure("account.profile.resetLinkFailed", failure);
    }
    setSending(false);
  }

  return (
    <>
      <DisclosureRow
        label={t("account.profile.password")}
        value={HIDDEN_PASSWORD}
        isPending={isSending}
        onPress={() => setAsking(true)}
      />
      <ConfirmDialog
        visible={isAsking}
        title={t("account.profile.resetPasswordTitle")}
        message={t("account.profile.resetPasswordMessage", { email })}
        confirmLabel={t("account.profile.sendLink")}
        onConfirm={() => void sendLink()}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
