import { memo } from "react";
import { View } from "react-native";

import { startSignOut } from "@/account/sign-out";
import { useBackend } from "@/api/addresses";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { Spinner } from "@/design/controls/spinner";
import { useText } from "@/i18n";
import { IS_INTERNAL_BUILD } from "@/platform/settings";
import { markSplashDone, useIsSplashDone } from "@/utils/splash-state";

import { LoginScreen } from "../sign-in/login-screen";
import { VerifyEmailScreen } from "../sign-in/verify-email-screen";
import { AppLayout } from "../signed-in/app-layout";
import { AnimatedSplash } from "../splash/animated-splash";
import { FailureView } from "./failure";
import { useScreenTracking } from "./screen-tracking";

/** The splash lies over the app until it has played, once in a run. */
export function SplashGate() {
  const kind = useAuth(({ state }) => state.kind);
  const isSplashDone = useIsSplashDone();
  useScreenTracking();
  return (
    <>
      <AuthGate />
      {!isSplashDone && (
        <AnimatedSplash
          ready={kind !== "booting" && kind !== "hydrating"}
          toLogin={kind === "signedOut"}
          onFinish={markSplashDone}
        />
      )}
    </>
  );
}

/** Shows what the session allows. Memoised, so that the splash above it redraws no screen. */
const AuthGate = memo(function AuthGate() {
  const state = useAuth((auth) => auth.state);
  switch (state.kind) {
    case "booting":
    case "hydrating":
      return (
        <View className="flex-1 items-center justify-center bg-background">
          <Spinner />
        </View>
      );
    // One case for both: the open sheet and what was typed outlive a failed attempt.
    case "signedOut":
    case "authenticating":
      return <LoginScreen />;
    case "verifying":
      return <VerifyEmailScreen email={state.user.email ?? ""} emailSent={state.emailSent} />;
    case "error":
      return <SignInFailed message={state.message} />;
    case "authenticated":
      return <AppLayout key={state.user.uid} />;
  }
});

function SignInFailed({ message }: { message: string }) {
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
