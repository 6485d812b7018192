/*
 * Holds a user whose email address isn't verified yet and offers to check again, send the mail or
 * leave the account. Both requests go through one runner, which keeps a single busy state and a
 * single error for the page. A successful send also starts a cooldown that blocks the next one.
 * Coming back to the app triggers a silent check that touches neither the busy state nor the
 * error.
 */
import MailCheck from "lucide-react-native/icons/mail-check";
import { useEffect, useState } from "react";
import { Pressable, View } from "react-native";

import { startSignOut } from "@/account/sign-out";
import { describeError } from "@/api/errors";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { RichText, useText } from "@/i18n";
import { watchAppInFront } from "@/platform/device/app-in-front";
import { formatSeconds } from "@/utils/clock";
import { hapticFail } from "@/utils/haptics";

import { useCooldown } from "./cooldown";
import { SubmitError } from "./fields";
import { PageFrame } from "./page-frame";

type VerifyEmailScreenProps = {
  email: string;
  /** A mail was just sent. */
  emailSent: boolean;
};

export function VerifyEmailScreen({ email, emailSent }: VerifyEmailScreenProps) {
  const t = useText();
  const { checkEmailVerified, sendVerificationEmail } = useAuth();
  // Names the running action, so only its button shows the loading state while all three controls
  // are disabled.
  const [busy, setBusy] = useState<"check" | "send">();
  const [error, setError] = useState<string>();
  // The prop only sets the initial value. Afterwards a successful send is what changes it.
  const [isSent, setSent] = useState(emailSent);
  const cooldown = useCooldown(emailSent);

  // A user who comes back to the app has probably opened the link in the mail.
  useEffect(
    () => watchAppInFront((isInFront) => void (isInFront && checkEmailVerified().catch(() => undefined))),
    [checkEmailVerified],
  );

  function showError(text: string) {
    setError(text);
    hapticFail();
  }

  // Clears the old error first and catches what `work` throws, so the buttons are enabled again
  // after a failure. `work` may also call showError itself for a result that isn't an exception.
  async function run(action: "check" | "send", work: () => Promise<void>) {
    setBusy(action);
    setError(undefined);
    try {
      await work();
    } catch (failure) {
      showError(describeError(failure));
    }
    setBusy(undefined);
  }

  const check = () =>
    run("check", async () => {
      // An unverified address is a normal result, not a failure, so it gets its own text. A
      // verified one needs no further step here.
      if (!(await checkEmailVerified())) showError(t("auth.verifyEmail.notVerified"));
    });
  const send = () =>
    run("send", async () => {
      await sendVerificationEmail();
      // Runs only once the mail request has succeeded. After a failure the text stays as it was
      // and no cooldown starts, so the user can retry at once.
      setSent(true);
      cooldown.start();
    });

  const sendLabel = () => {
    // The countdown comes before the other labels, since the button is disabled for as long as it
    // runs.
    if (cooldown.remaining > 0) return t("auth.resendIn", { time: formatSeconds(cooldown.remaining) });
    return t(isSent ? "auth.verifyEmail.resend" : "auth.verifyEmail.send");
  };

  return (
    <PageFrame
      className="bg-background"
      actions={
        <>
          <Button
            label={t("auth.verifyEmail.verified")}
            isLoading={busy === "check"}
            disabled={busy !== undefined}
            onPress={() => void check()}
          />
          <Button
            variant="secondary"
            label={sendLabel()}
            isLoading={busy === "send"}
            disabled={busy !== undefined || cooldown.remaining > 0}
            onPress={() => void send()}
          />
          <Pressable
            role="button"
            disabled={busy !== undefined}
            hitSlop={4}
            className={cn("items-center py-2 active:opacity-60", busy && "opacity-50")}
            onPress={startSignOut}
          >
            <Text variant="subhead" weight="semibold" tone="muted">
              {t("auth.verifyEmail.differentAccount")}
            </Text>
          </Pressable>
        </>
      }
    >
      <View className="mb-2 size-16 items-center justify-center rounded-full bg-muted">
        <Icon icon={MailCheck} className="size-7 text-foreground" />
      </View>
      <Text role="heading" variant="title-1" weight="semibold" tone="default" className="text-center">
        {t("auth.verifyEmail.title")}
      </Text>
      <Text variant="subhead" tone="muted" className="text-center">
        <RichText
          text={isSent ? "auth.verifyEmail.sent" : "auth.verifyEmail.notSent"}
          values={{ email }}
          tags={{ email: <Text weight="semibold" tone="default" /> }}
        />
      </Text>
      <SubmitError message={error} />
    </PageFrame>
  );
}
