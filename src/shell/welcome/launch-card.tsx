/*
 * Draws the welcome card and animates it with two shared values: one moves the backdrop and the
 * card, the other the mascot, which springs in a little later. The button, a press beside the card
 * and the close request of the modal layer all end in the same function. It marks the card as seen
 * at once but removes it only after the fade-out, so the card has to stay mounted until then.
 */
import { Image } from "expo-image";
import ImagePlay from "lucide-react-native/icons/image-play";
import WandSparkles from "lucide-react-native/icons/wand-sparkles";
import Zap from "lucide-react-native/icons/zap";
import { useEffect } from "react";
import { Keyboard, Pressable, ScrollView, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withSpring, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { Button } from "@/design/controls/button";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { EASE_IN, EASE_OUT, SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { ModalLayer } from "@/platform/interaction/modal-layer";

import { markWelcomeSeen, removeWelcome } from "./welcome-state";

const ENTER_MS = 480;
const LEAVE_MS = 200;
const MASCOT_DELAY_MS = 260;
const MASCOT = { width: 200, height: 494 / 3 };
const MASCOT_RISE = 28;
/** How much of the mascot is above the card. The rest overlaps it. */
const CARD_TOP = 0.86 * MASCOT.height;
/**
 * The mascot reaches 14% of its height, about 23, into the card. Another 22 keep the title clear
 * of it, which makes about 45.
 */
const CARD_PADDING_TOP = MASCOT.height - CARD_TOP + 22;

/** Welcomes a new user, once, on top of the home screen. */
export function LaunchCard() {
  const t = useText();
  const shown = useSharedValue(0);
  const mascot = useSharedValue(0);

  useEffect(() => {
    // An open keyboard would otherwise cover part of the card.
    Keyboard.dismiss();
    shown.set(withTiming(1, { duration: ENTER_MS, easing: EASE_OUT }));
    mascot.set(withDelay(MASCOT_DELAY_MS, withSpring(1, SPRING.mascot)));
  }, [shown, mascot]);

  function close() {
    // Comes before the animation, so that a fade-out that is cut short can't leave the card
    // unseen.
    markWelcomeSeen();
    shown.set(
      withTiming(0, { duration: LEAVE_MS, easing: EASE_IN }, (isFinished) => {
        "worklet";
        // The callback runs on the UI thread, so the store has to be changed through the
        // JavaScript thread. A second press on close replaces the running animation, whose
        // callback then gets false; the card is removed by the later one.
        if (isFinished) scheduleOnRN(removeWelcome);
      }),
    );
  }

  const backdropStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  // At 0 the card is 24 too low and at 96% of its size, half way 12 and 98%.
  const columnStyle = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ translateY: 24 * (1 - shown.get()) }, { scale: 0.96 + 0.04 * shown.get() }],
  }));
  // A spring can pass 1 before it settles. Position and scale may follow it, but opacity is
  // capped.
  const mascotStyle = useAnimatedStyle(() => ({
    opacity: Math.min(1, mascot.get()),
    transform: [{ translateY: MASCOT_RISE * (1 - mascot.get()) }, { scale: 0.9 + 0.1 * mascot.get() }],
  }));

  // The area that closes the card is inside the scroll view, because the scroll view lies over the
  // backdrop and would take its touches. The mascot lets touches through.
  return (
    <ModalLayer label={t("launch.title")} onClose={close}>
      <Animated.View className="absolute inset-0 bg-black/70" style={backdropStyle} />
      <ScrollView contentContainerClassName="grow items-center justify-center px-6 py-safe-offset-6">
        <Pressable
          role="button"
          aria-label={t("common.close")}
          className="absolute inset-0 web:cursor-default"
          onPress={close}
        />
        <Animated.View className="w-full max-w-90" style={[{ paddingTop: CARD_TOP }, columnStyle]}>
          <View
            className="gap-6 rounded-[28px] border border-border bg-card px-6 pb-6"
            style={{ paddingTop: CARD_PADDING_TOP }}
          >
            <View className="gap-2">
              <Text role="heading" variant="title-2" weight="bold" tone="default" className="text-center">
                {t("launch.title")}
              </Text>
              <Text variant="subhead" tone="muted" className="text-center">
                {t("launch.body")}
              </Text>
            </View>
            <View className="gap-3.5">
              <Feature icon={Zap} text={t("launch.speed")} />
              <Feature icon={WandSparkles} text={t("launch.magic")} />
              <Feature icon={ImagePlay} text={t("launch.media")} />
            </View>
            <Button label={t("launch.cta")} onPress={close} />
          </View>
          <Animated.View
            className="absolute top-0 self-center"
            style={[{ ...MASCOT, pointerEvents: "none" }, mascotStyle]}
          >
            <Image
              source={require("@/assets/images/launch-mascot.webp")}
              style={MASCOT}
              contentFit="contain"
              accessible={false}
              aria-hidden
            />
          </Animated.View>
        </Animated.View>
      </ScrollView>
    </ModalLayer>
  );
}

function Feature({ icon, text }: { icon: IconGlyph; text: string }) {
  return (
    <View className="flex-row items-center gap-3">
      <Icon icon={icon} className="size-5 text-foreground" />
      <Text variant="subhead" weight="medium" tone="default" className="flex-1">
        {text}
      </Text>
    </View>
  );
}
