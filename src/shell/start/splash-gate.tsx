import { useAuth } from "@/api/session";

import { AnimatedSplash } from "../splash/animated-splash";
import { markSplashDone, useIsSplashDone } from "@/utils/splash-state";
import { AuthGate } from "./auth-gate";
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
