import { startSignOut } from "@/account/sign-out";
import { useBackend } from "@/api/server-url";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { useText } from "@/i18n";
import { IS_INTERNAL_BUILD } from "@/platform/settings";

import { FailureView } from "./failure";

/** Somebody is signed in, but the service doesn't say what they may use. */
export function SignInFailed({ message }: { message: string }) {
  const t = useText();
  const refreshStatus = useAuth((auth) => auth.refreshStatus);
  const { url, setUrl } = useBackend();

  /** The screen that changes the backend lies behind the sign-in. */
  function switchToProduction() {
    setUrl(null);
    void refreshStatus();
  }
  return (
    <FailureView message={message} onRetry={refreshStatus}>
      {IS_INTERNAL_BUILD && url !== null && (
        <Button variant="secondary" label={t("settings.backendProduction")} onPress={switchToProduction} />
      )}
      <Button variant="ghost" label={t("app.signOut")} onPress={startSignOut} />
    </FailureView>
  );
}
