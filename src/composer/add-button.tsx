import { useQuery } from "@tanstack/react-query";
import { useIsFocused } from "expo-router";
import Plus from "lucide-react-native/icons/plus";
import { type ReactNode, useEffect, useEffectEvent, useState } from "react";
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { QO } from "@/api/queries";
import { useAttachmentPanel } from "@/attachments/panel-provider";
import { COMPOSER } from "@/chat/composer/composer-sizes";
import { useChatId, useChatMessageCount, useChatThreadLoading } from "@/chat/store/chat-provider";
import { useThemeColor } from "@/design/theme/colors";
import { EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useText } from "@/i18n";
import { useModels, useSelectedModel } from "@/models/catalogue";
import { ModelIcon, ModelIconPair } from "@/models/model-icon";
import { useModel } from "@/models/model-store";

import { type AnsweringFace, answeringFace, createFaceMemory } from "./answering-face";
import { GREETING_SETTLED_MS } from "./chat-greeting";
import { ComposerIcon, ComposerButton } from "./composer-button";
import { isReturningFromDictation } from "./dictation/voice-input";

const CROSS_TURN_MS = 320;
const TURN_OUT_MS = 420;
const TURN_HOLD_MS = 900;
const TURN_BACK_MS = 380;
const MODEL_CHANGE_MS = 450;

const BOX = { width: COMPOSER.plusSize, height: COMPOSER.plusSize };

const PlusIcon = () => <ComposerIcon icon={Plus} className="size-6" />;

/** Turns what it holds from one angle to another as it appears. */
function Turning({ from, to, children }: { from: number; to: number; children: ReactNode }) {
  const angle = useSharedValue(from);
  useEffect(() => angle.set(withTiming(to, { duration: CROSS_TURN_MS, easing: EASE_OUT })), [angle, to]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${angle.get()}deg` }] }));
  return (
    <Animated.View className="pointer-events-none" style={[BOX, turned]}>
      {children}
    </Animated.View>
  );
}

/** The plus of the add button, turned into a cross. */
export function ComposerCancelGlyph() {
  return (
    <Turning from={0} to={45}>
      <PlusIcon />
    </Turning>
  );
}

const memory = createFaceMemory();

/** The face that the glyph is to show now, each time as a new value. */
function useAnnouncedFace() {
  const [shown, setShown] = useState<AnsweringFace | null>(null);
  const isStill = useReducedMotion();
  const isFocused = useIsFocused();
  const chatId = useChatId();
  const isLoading = useChatThreadLoading();
  const isEmpty = useChatMessageCount() === 0;
  const { data: settings } = useQuery(QO.UserSettings);
  const models = useModels();
  const trail = useModel((choice) => choice.selectedMediaModel);
  const model = useSelectedModel();

  const isMagic = settings && (settings.zephalMagic?.isEnabled ?? false);
  const face = answeringFace(isMagic, model, trail);
  const key = face?.key;
  const show = useEffectEvent(() => {
    if (face && !isStill) setShown({ ...face });
  });

  useEffect(() => memory.start(Date.now()), []);
  useEffect(() => {
    if (isLoading || !isEmpty || key === undefined || !memory.claimGreeting(chatId)) return;
    const timer = setTimeout(show, GREETING_SETTLED_MS);
    return () => clearTimeout(timer);
  }, [chatId, isEmpty, isLoading, key]);
  useEffect(() => {
    if (!isFocused || !memory.announce(key, models, Date.now())) return;
    const timer = setTimeout(show, MODEL_CHANGE_MS);
    return () => clearTimeout(timer);
  }, [isFocused, key, models]);

  return [shown, setShown] as const;
}

type ComposerAddGlyphProps = {
  /** How far the attachment panel has drawn the plus out, from 0 to 1. */
  slide?: SharedValue<number>;
};

/** The plus of the add button. It turns over like a coin for a moment to show who will answer. */
function ComposerAddGlyph({ slide }: ComposerAddGlyphProps) {
  const card = useThemeColor("card");
  const [isReturning] = useState(isReturningFromDictation);
  const [face, setFace] = useAnnouncedFace();
  /** 0: the plus; 1: the face; 2: the plus again. */
  const turn = useSharedValue(0);

  useEffect(() => {
    if (!face) return;
    const rest = () => setFace(null);
    turn.set(0);
    turn.set(
      withSequence(
        withTiming(1, { duration: TURN_OUT_MS, easing: EASE_OUT }),
        withDelay(
          TURN_HOLD_MS,
          withTiming(2, { duration: TURN_BACK_MS, easing: EASE_OUT }, (isFinished) => {
            if (isFinished) scheduleOnRN(rest);
          }),
        ),
      ),
    );
  }, [face, setFace, turn]);

  const coin = useAnimatedStyle(() => {
    const away = slide?.get() ?? 0;
    return {
      opacity: interpolate(away, [0, 0.75], [1, 0], Extrapolation.CLAMP),
      transform: [
        { translateX: away * COMPOSER.plusSlide },
        { rotate: `${turn.get() * 180}deg` },
        { scale: interpolate(turn.get(), [0, 0.5, 1, 1.5, 2], [1, 0.82, 1, 0.82, 1]) },
      ],
    };
  });
  const plus = useAnimatedStyle(() => ({
    opacity: interpolate(turn.get(), [0, 0.45, 1.55, 2], [1, 0, 0, 1], Extrapolation.CLAMP),
  }));
  const back = useAnimatedStyle(() => ({
    opacity: interpolate(turn.get(), [0.55, 1, 1.45], [0, 1, 0], Extrapolation.CLAMP),
  }));

  return (
    <Turning from={isReturning ? 45 : 0} to={0}>
      <Animated.View style={[BOX, coin]}>
        <Animated.View style={plus}>
          <PlusIcon />
        </Animated.View>
        {face && (
          <Animated.View
            className="absolute inset-0 items-center justify-center"
            style={[{ transform: [{ rotate: "-180deg" }] }, back]}
          >
            {face.trail ? (
              <ModelIconPair lead={face.lead} trail={face.trail} size={16} ringColor={card} />
            ) : (
              <ModelIcon model={face.lead} size={22} />
            )}
          </Animated.View>
        )}
      </Animated.View>
    </Turning>
  );
}

/** Opens the panel with what can be added to the prompt. */
export function ComposerAddButton() {
  const t = useText();
  const { plus, onPlusPress, panel } = useAttachmentPanel();
  const { restCount, plusOut } = panel;
  return (
    <ComposerButton ref={plus} label={t("composer.addToChat")} onPress={onPlusPress}>
      <ComposerAddGlyph key={restCount} slide={plusOut} />
    </ComposerButton>
  );
}
