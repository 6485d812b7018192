import { usePathname } from "expo-router";
import { memo } from "react";
import { View } from "react-native";

import { useAuth } from "@/api/session";
import { Spinner } from "@/design/controls/spinner";
import { AboveSheets } from "@/platform/drawing/above-sheets";
import { useIgnoreEarlyTaps } from "@/platform/interaction/accidental-taps";
import { markSplashDone, useIsSplashDone } from "@/utils/splash-state";

import { LoginScreen } from "../sign-in/login-screen";
import { VerifyEmailScreen } from "../sign-in/verify-email-screen";
import { AppLayout } from "../signed-in/app-layout";
import { AnimatedSplash } from "../splash/animated-splash";
import { useScreenTracking } from "./screen-tracking";
import { SignInFailed } from "./sign-in-failed";

/** Shows the splash over the app until its animation has ended, once each time the app starts. */
export function SplashGate() {
  const kind = useAuth(({ state }) => state.kind);
  const isSplashDone = useIsSplashDone();
  useScreenTracking();
  useIgnoreEarlyTaps(usePathname());
  return (
    <>
      <AuthGate />
      {!isSplashDone && (
        <AboveSheets>
          <AnimatedSplash
            ready={kind !== "booting" && kind !== "hydrating"}
            toLogin={kind === "signedOut"}
            onFinish={markSplashDone}
          />
        </AboveSheets>
      )}
    </>
  );
}

/** Chooses the screen for the session's state. Memoised, so that the end of the splash doesn't render it again. */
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
    // The same element for both, so that the open sheet and its text stay after a failed attempt.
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
