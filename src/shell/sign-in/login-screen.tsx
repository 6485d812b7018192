/*
 * Shows the first page of a signed-out user, with a logo, Google sign-in, and two buttons that
 * open one sheet for signing up or logging in. The Google hook turns failures into a text, which
 * shares one line above the buttons with the notice about an expired session. The page measures
 * its logo once the layout is known and reports its centre to the splash state. When the splash is
 * done, a single animated progress value fades in the tagline and then the actions.
 */
import { useEffect, useRef, useState } from "react";
import { Pressable, View } from "react-native";
import Animated, {
  Extrapolation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import Svg, { Path } from "react-native-svg";

import { describeError } from "@/api/errors";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { cn } from "@/design/text/cn";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useAppColorScheme } from "@/design/theme/appearance";
import { EASE_OUT_CUBIC } from "@/design/theme/motion";
import { RichText, useText } from "@/i18n";
import { openLink } from "@/platform/links/open-link";
import { PRIVACY_POLICY_URL, TERMS_URL } from "@/platform/settings";
import { hapticFail } from "@/utils/haptics";
import { setSplashLanding, useIsSplashDone } from "@/utils/splash-state";

import { ZephalLockup } from "../splash/lockup";
import type { AuthMode } from "./auth-rules";
import { AuthSheet } from "./auth-sheet";
import { PageFrame } from "./page-frame";

/**
 * Duration of the whole reveal. The tagline and the actions each take a part of the same progress,
 * so both follow this value.
 */
const REVEAL_MS = 520;

export function LoginScreen() {
  const t = useText();
  const [mode, setMode] = useState<AuthMode>("signIn");
  const [isSheetOpen, setSheetOpen] = useState(false);
  const google = useGoogleSignIn();
  const isExpired = useAuth(({ state }) => state.kind === "signedOut" && state.isExpired);
  // A Google failure takes precedence over the expired session. A new attempt clears the failure,
  // so the session notice comes back if it still applies.
  const notice = google.error ?? (isExpired ? t("errors.sessionExpired") : undefined);
  const reveal = useReveal();
  const scheme = useAppColorScheme();
  const lockup = useRef<View>(null);
  // Reports the vertical centre in window coordinates: a logo at y 300 with a height of 40 gives
  // 320. Before the View is mounted the ref is null and nothing is reported.
  const setLanding = () => lockup.current?.measureInWindow((x, y, width, height) => setSplashLanding(y + height / 2));

  // Both updates land in one render, so the sheet opens with the title of the wanted mode. The
  // mode is kept on closing, so the title doesn't change then.
  const openSheet = (wanted: AuthMode) => {
    setMode(wanted);
    setSheetOpen(true);
  };
  // Cancels through the store before hiding the sheet, so closing it also ends the user's wish to
  // sign in. getState fetches the action without subscribing the screen to the store.
  const closeSheet = () => {
    useAuth.getState().cancelSignIn();
    setSheetOpen(false);
  };

  return (
    <>
      <PageFrame
        className="bg-white dark:bg-black"
        onPlaced={setLanding}
        actions={
          <Animated.View className="gap-3" style={reveal.actions}>
            {notice !== undefined && (
              <Text variant="footnote" tone="destructive" className="text-center" accessibilityLiveRegion="polite">
                {notice}
              </Text>
            )}
            <Button
              className="min-h-13"
              label={t("auth.continueWithGoogle")}
              leading={<GoogleLogo />}
              isLoading={google.isBusy}
              disabled={!google.isAvailable}
              onPress={() => void google.signIn()}
            />
            <View className="flex-row gap-3">
              <Pill
                label={t("auth.signUp")}
                className="bg-foreground/10 active:bg-foreground/20"
                disabled={google.isBusy}
                onPress={() => openSheet("signUp")}
              />
              <Pill
                label={t("auth.logIn")}
                className="border border-foreground/30 active:bg-foreground/10"
                disabled={google.isBusy}
                onPress={() => openSheet("signIn")}
              />
            </View>
            <LegalLinks />
          </Animated.View>
        }
      >
        <View ref={lockup}>
          <ZephalLockup scheme={scheme} />
        </View>
        <Animated.View style={reveal.tagline}>
          <Text variant="body" tone="muted" className="max-w-75 text-center">
            {t("auth.tagline")}
          </Text>
        </Animated.View>
      </PageFrame>
      <BottomSheet isOpen={isSheetOpen} size="content" label={t(`auth.sheet.${mode}.title`)} onClose={closeSheet}>
        <AuthSheet mode={mode} onModeChange={setMode} />
      </BottomSheet>
    </>
  );
}

/**
 * `signIn` handles a failed attempt itself and exposes it as `error`, which is why the button can
 * drop the promise.
 */
function useGoogleSignIn() {
  const signInWithGoogle = useAuth((auth) => auth.signInWithGoogle);
  const isAvailable = useAuth((auth) => auth.isGoogleSignInAvailable);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string>();

  async function signIn() {
    // Ignores a call from a render in which an attempt is already running.
    if (isBusy) return;
    setBusy(true);
    setError(undefined);
    try {
      await signInWithGoogle();
    } catch (failure) {
      setError(describeError(failure));
      hapticFail();
    }
    // Reached after success and failure alike, as the catch doesn't rethrow. Without it both pills
    // would stay disabled after a failed attempt.
    setBusy(false);
  }
  return { isAvailable, isBusy, error, signIn };
}

/** Fades in the texts and buttons after the splash. The logo is visible from the start, where the splash's own ends. */
function useReveal() {
  const isSplashDone = useIsSplashDone();
  const progress = useSharedValue(0);
  useEffect(() => {
    // Progress stays at 0 until the splash is done, which keeps the texts and buttons transparent.
    // Opacity and transforms don't affect layout, so PageFrame can measure the actions before they
    // are visible.
    if (isSplashDone) progress.set(withTiming(1, { duration: REVEAL_MS, easing: EASE_OUT_CUBIC }));
  }, [isSplashDone, progress]);

  const tagline = useAnimatedStyle(() => {
    // Uses the first 60% of the progress: at 0.3 the tagline is half opaque and 4 below its place.
    // Clamping keeps it at rest after 0.6, where it would otherwise go on moving upwards.
    const shown = interpolate(progress.get(), [0, 0.6], [0, 1], Extrapolation.CLAMP);
    return { opacity: shown, transform: [{ translateY: 8 * (1 - shown) }] };
  });
  const actions = useAnimatedStyle(() => {
    // Starts later than the tagline and overlaps with it: at 0.625 the actions are half opaque and
    // 8 below their place. Without clamping, the offset at 0 would be about 21 instead of 16.
    const shown = interpolate(progress.get(), [0.25, 1], [0, 1], Extrapolation.CLAMP);
    return { opacity: shown, transform: [{ translateY: 16 * (1 - shown) }] };
  });
  return { tagline, actions };
}

type PillProps = { label: string; className: string; disabled: boolean; onPress: () => void };

/**
 * Two pills share a row equally and have a fixed height, so a long label has to fit on one line.
 * It may shrink to 80%, and the system's font scaling is capped.
 */
function Pill({ label, className, disabled, onPress }: PillProps) {
  return (
    <Pressable
      role="button"
      disabled={disabled}
      className={cn("h-13 flex-1 items-center justify-center rounded-full px-2", className, disabled && "opacity-50")}
      onPress={onPress}
    >
      <Text
        variant="body"
        weight="semibold"
        tone="default"
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.8}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
      >
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * Both links are tags in one translated text, so a translation decides where in the sentence they
 * stand.
 */
function LegalLinks() {
  return (
    <Text variant="footnote" tone="muted" className="text-center">
      <RichText
        text="auth.legal"
        tags={{ terms: <PageLink url={TERMS_URL} />, privacy: <PageLink url={PRIVACY_POLICY_URL} /> }}
      />
    </Text>
  );
}

function PageLink({ url, ...props }: { url: string }) {
  return <Text role="link" tone="default" className="underline" onPress={() => void openLink(url)} {...props} />;
}

/**
 * The colours are fixed, unlike those of the texts around it, so the logo looks the same in both
 * colour schemes. The 24-unit drawing is scaled to 20.
 */
function GoogleLogo() {
  return (
    <Svg width={20} height={20} viewBox="0 0 24 24">
      <Path
        fill="#4285F4"
        d="M22.56 12.25c0-.78-.07-1.53-.2-2.25H12v4.26h5.92c-.26 1.37-1.04 2.53-2.21 3.31v2.77h3.57c2.08-1.92 3.28-4.74 3.28-8.09z"
      />
      <Path
        fill="#34A853"
        d="M12 23c2.97 0 5.46-.98 7.28-2.66l-3.57-2.77c-.98.66-2.23 1.06-3.71 1.06-2.86 0-5.29-1.93-6.16-4.53H2.18v2.84C3.99 20.53 7.7 23 12 23z"
      />
      <Path
        fill="#FBBC05"
        d="M5.84 14.09c-.22-.66-.35-1.36-.35-2.09s.13-1.43.35-2.09V7.07H2.18C1.43 8.55 1 10.22 1 12s.43 3.45 1.18 4.93l2.85-2.22.81-.62z"
      />
      <Path
        fill="#EA4335"
        d="M12 5.38c1.62 0 3.06.56 4.21 1.64l3.15-3.15C17.45 2.09 14.97 1 12 1 7.7 1 3.99 3.47 2.18 7.07l3.66 2.84c.87-2.6 3.3-4.53 6.16-4.53z"
      />
    </Svg>
  );
}
