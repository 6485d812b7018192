import { startSignOut } from "@/account/sign-out";
import { useBackend } from "@/api/server-url";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { useText } from "@/i18n";
import { IS_INTERNAL_BUILD } from "@/platform/settings";

import { FailureView } from "./failure";

/** Shown when the user is signed in, but their status could not be loaded from the server. */
export function SignInFailed({ message }: { message: string }) {
  const t = useText();
  const refreshStatus = useAuth((auth) => auth.refreshStatus);
  const { url, setUrl } = useBackend();

  /** Needed here, because the screen to change the server can only be reached when signed in. */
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
