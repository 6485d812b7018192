import { StatusBar } from "expo-status-bar";
import { useEffect, useRef, useState } from "react";
import { Pressable, ScrollView, View } from "react-native";
import Animated, {
  Extrapolation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";

import { describeError } from "@/api/errors";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { cn } from "@/design/text/cn";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useAppColorScheme } from "@/design/theme/appearance";
import { EASE_OUT_CUBIC } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { hapticFail } from "@/utils/haptics";

import { ZephalLockup } from "../splash/lockup";
import { setSplashLanding, useIsSplashDone } from "@/utils/splash-state";
import type { AuthMode } from "./auth-rules";
import { AuthSheet } from "./auth-sheet";
import { GoogleLogo } from "./google-logo";
import { LegalLinks } from "./legal-links";

const REVEAL_MS = 520;

export function LoginScreen() {
  const t = useText();
  const [mode, setMode] = useState<AuthMode>("signIn");
  const [isSheetOpen, setIsSheetOpen] = useState(false);
  const google = useGoogleSignIn();
  const reveal = useReveal();

  const openSheet = (wanted: AuthMode) => {
    setMode(wanted);
    setIsSheetOpen(true);
  };

  return (
    <View className="flex-1 bg-white pt-safe pb-safe dark:bg-black">
      {/* It scrolls only where the window is too low for it, as on a phone held sideways. */}
      <ScrollView contentContainerClassName="min-h-[480px] grow px-6 pb-4" alwaysBounceVertical={false}>
        <View className="flex-1" />
        <View className="items-center gap-3">
          <LandingLockup />
          <Animated.View style={reveal.tagline}>
            <Text variant="body" tone="muted" className="max-w-75 text-center">
              {t("auth.tagline")}
            </Text>
          </Animated.View>
        </View>
        <View className="flex-1 justify-end">
          <Animated.View className="w-full max-w-110 gap-3 self-center" style={reveal.actions}>
            {google.error !== undefined && (
              <Text variant="footnote" tone="destructive" className="text-center" accessibilityLiveRegion="polite">
                {google.error}
              </Text>
            )}
            <Button
              className="h-13"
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
        </View>
      </ScrollView>
      <BottomSheet
        isOpen={isSheetOpen}
        size="content"
        label={t(`auth.sheet.${mode}.title`)}
        onClose={() => setIsSheetOpen(false)}
      >
        <AuthSheet mode={mode} onModeChange={setMode} />
      </BottomSheet>
      <StatusBar style="auto" />
    </View>
  );
}

/** The lockup, which tells the splash where it lies. */
function LandingLockup() {
  const lockup = useRef<View>(null);
  const scheme = useAppColorScheme();
  const reportLanding = () =>
    lockup.current?.measureInWindow((x, y, width, height) => setSplashLanding(y + height / 2));
  return (
    <View ref={lockup} onLayout={reportLanding}>
      <ZephalLockup scheme={scheme} />
    </View>
  );
}

function useGoogleSignIn() {
  const signInWithGoogle = useAuth((auth) => auth.signInWithGoogle);
  const isAvailable = useAuth((auth) => auth.isGoogleSignInAvailable);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string>();

  async function signIn() {
    if (isBusy) return;
    setIsBusy(true);
    setError(undefined);
    try {
      await signInWithGoogle();
    } catch (failure) {
      setError(describeError(failure));
      hapticFail();
    }
    setIsBusy(false);
  }
  return { isAvailable, isBusy, error, signIn };
}

/** The texts and buttons appear once the splash has gone; the lockup is there from the start. */
function useReveal() {
  const isSplashDone = useIsSplashDone();
  const progress = useSharedValue(0);
  useEffect(() => {
    if (isSplashDone) progress.set(withTiming(1, { duration: REVEAL_MS, easing: EASE_OUT_CUBIC }));
  }, [isSplashDone, progress]);

  const tagline = useAnimatedStyle(() => {
    const shown = interpolate(progress.get(), [0, 0.6], [0, 1], Extrapolation.CLAMP);
    return { opacity: shown, transform: [{ translateY: 8 * (1 - shown) }] };
  });
  const actions = useAnimatedStyle(() => {
    const shown = interpolate(progress.get(), [0.25, 1], [0, 1], Extrapolation.CLAMP);
    return { opacity: shown, transform: [{ translateY: 16 * (1 - shown) }] };
  });
  return { tagline, actions };
}

type PillProps = { label: string; className: string; disabled: boolean; onPress: () => void };

function Pill({ label, className, disabled, onPress }: PillProps) {
  return (
    <Pressable
      role="button"
      disabled={disabled}
      className={cn("h-13 flex-1 items-center justify-center rounded-full px-4", className, disabled && "opacity-50")}
      onPress={onPress}
    >
      <Text
        variant="body"
        weight="semibold"
        tone="default"
        numberOfLines={1}
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
      >
        {label}
      </Text>
    </Pressable>
  );
}
