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

import { useUserSettings } from "@/api/user-settings";
import { useAttachmentPanel } from "@/attachments/panel-provider";
import { useChatId, useChatMessageCount, useChatThreadLoading } from "@/chat/store/chat-provider";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useThemeColor } from "@/design/theme/colors";
import { EASE_OUT } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";
import { useText } from "@/i18n";
import { useModels, useSelectedModel } from "@/models/catalogue";
import { ModelIcon, ModelIconPair } from "@/models/model-icon";
import { useModel } from "@/models/model-store";

import { type AnsweringModels, answeringModels, trackShownModels } from "./answering-models";
import { GREETING_SETTLED_MS } from "./chat-greeting";
import { ComposerIcon, ComposerButton } from "./composer-button";
import { isReturningFromDictation } from "./dictation/voice-input";

const ROTATE_MS = 320;
const FLIP_MS = 420;
const SHOW_MODELS_MS = 900;
const FLIP_BACK_MS = 380;
const MODEL_CHANGE_DELAY_MS = 450;

const BOX = { width: COMPOSER.plusSize, height: COMPOSER.plusSize };

const PlusIcon = () => <ComposerIcon icon={Plus} className="size-6" />;

/** Rotates its children from one angle to another when it is mounted. */
function Rotating({ from, to, children }: { from: number; to: number; children: ReactNode }) {
  const angle = useSharedValue(from);
  useEffect(() => angle.set(withTiming(to, { duration: ROTATE_MS, easing: EASE_OUT })), [angle, to]);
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
    <Rotating from={0} to={45}>
      <PlusIcon />
    </Rotating>
  );
}

const shownModels = trackShownModels();

/** The models whose icons the button is to show now: for a new chat, and after the user has chosen another model. */
function useShownModels() {
  const [shown, setShown] = useState<AnsweringModels | null>(null);
  const isStill = useReducedMotion();
  const isFocused = useIsFocused();
  const chatId = useChatId();
  const isLoading = useChatThreadLoading();
  const isEmpty = useChatMessageCount() === 0;
  const { data: settings } = useUserSettings();
  const models = useModels();
  const trail = useModel((choice) => choice.selectedMediaModel);
  const model = useSelectedModel();

  const isMagic = settings && (settings.zephalMagic?.isEnabled ?? false);
  const answering = answeringModels(isMagic, model, trail);
  const key = answering?.key;
  const show = useEffectEvent(() => {
    // A copy, so that showing the same models again starts the animation again.
    if (answering && !isStill) setShown({ ...answering });
  });

  useEffect(() => shownModels.start(performance.now()), []);
  useEffect(() => {
    if (isLoading || !isEmpty || key === undefined || !shownModels.claimNewChat(chatId)) return;
    const timer = setTimeout(show, GREETING_SETTLED_MS);
    return () => clearTimeout(timer);
  }, [chatId, isEmpty, isLoading, key]);
  useEffect(() => {
    if (!isFocused || !shownModels.isNewChoice(key, models, performance.now())) return;
    const timer = setTimeout(show, MODEL_CHANGE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isFocused, key, models]);

  return [shown, setShown] as const;
}

type ComposerAddGlyphProps = {
  /** How far the opening attachment panel has moved the plus away, from 0 to 1. */
  slide?: SharedValue<number>;
};

/** The plus of the add button. It flips like a coin for a moment, to show on its back which models will answer. */
function ComposerAddGlyph({ slide }: ComposerAddGlyphProps) {
  const card = useThemeColor("card");
  const [isReturning] = useState(isReturningFromDictation);
  const [models, setModels] = useShownModels();
  /** 0: the plus; 1: the models; 2: the plus again. */
  const turn = useSharedValue(0);

  useEffect(() => {
    if (!models) return;
    const rest = () => setModels(null);
    turn.set(0);
    turn.set(
      withSequence(
        withTiming(1, { duration: FLIP_MS, easing: EASE_OUT }),
        withDelay(
          SHOW_MODELS_MS,
          withTiming(2, { duration: FLIP_BACK_MS, easing: EASE_OUT }, (isFinished) => {
            if (isFinished) scheduleOnRN(rest);
          }),
        ),
      ),
    );
  }, [models, setModels, turn]);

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
    <Rotating from={isReturning ? 45 : 0} to={0}>
      <Animated.View style={[BOX, coin]}>
        <Animated.View style={plus}>
          <PlusIcon />
        </Animated.View>
        {models && (
          <Animated.View
            className="absolute inset-0 items-center justify-center"
            style={[{ transform: [{ rotate: "-180deg" }] }, back]}
          >
            {models.trail ? (
              <ModelIconPair lead={models.lead} trail={models.trail} size={16} ringColor={card} />
            ) : (
              <ModelIcon model={models.lead} size={22} />
            )}
          </Animated.View>
        )}
      </Animated.View>
    </Rotating>
  );
}

/** Opens the attachment panel. */
export function ComposerAddButton() {
  const t = useText();
  const { plus, onPlusPress, panel } = useAttachmentPanel();
  const { mode, restCount, plusOut } = panel;
  return (
    <ComposerButton ref={plus} label={t("composer.addToChat")} expanded={mode !== "closed"} onPress={onPlusPress}>
      <ComposerAddGlyph key={restCount} slide={plusOut} />
    </ComposerButton>
  );
}
