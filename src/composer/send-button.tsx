/*
 * Draws one button that sends the prompt or, while an answer runs, stops it. The generating flag
 * in the chat's store selects label, action and icon together, so a successful send changes the
 * button without any state of its own. The icons lie on top of each other and animate as they
 * swap.
 */
import ArrowUp from "lucide-react-native/icons/arrow-up";
import { useRef } from "react";
import { View } from "react-native";
import Animated, { FadeIn, FadeOut, Keyframe, LayoutAnimationConfig } from "react-native-reanimated";

import { useChatGeneration, useChatSession, useChatThreadLoading } from "@/chat/store/chat-provider";
import { Icon } from "@/design/text/icon";
import { EASE_IN, EASE_OUT } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { useIgnoreEarlyTaps } from "@/platform/interaction/accidental-taps";

import { ComposerButton } from "./composer-button";
import { usePrompt } from "./use-prompt";

/**
 * The arrow flies up and fades as the prompt leaves.
 */
const ARROW_LAUNCH = new Keyframe({
  from: { opacity: 1, transform: [{ translateY: 0 }] },
  to: { opacity: 0, transform: [{ translateY: -14 }], easing: EASE_IN },
}).duration(200);

/**
 * Runs while the arrow is still leaving, so both icons are visible for a moment.
 */
const STOP_ARRIVE = new Keyframe({
  from: { opacity: 0, transform: [{ scale: 0.4 }] },
  to: { opacity: 1, transform: [{ scale: 1 }], easing: EASE_OUT },
}).duration(220);

/**
 * Both icons fill the button. In normal flow the leaving one would push the arriving one aside
 * during the swap.
 */
const LAYER = "absolute inset-0 items-center justify-center";

/** Sends the prompt; while an answer runs it stops that instead. */
export function ComposerSendButton() {
  const t = useText();
  const generating = useChatGeneration();
  const loading = useChatThreadLoading();
  const { stop } = useChatSession();
  const { canSend, send } = usePrompt();

  const button = useRef<View>(null);
  // Sending turns this into a stop button under the user's finger, so a hurried double tap would
  // end the answer that it has just started.
  useIgnoreEarlyTaps(generating, button);

  // Stopping must work with an empty prompt too, so a running answer comes before the other
  // conditions. Sending needs a loaded thread and something to send.
  const enabled = generating || (!loading && canSend);
  // The different keys make the icons separate elements, so one plays its exit while the other
  // enters. On the first render the icon appears without its entrance.
  return (
    <ComposerButton
      ref={button}
      label={generating ? t("composer.stopGenerating") : t("composer.sendMessage")}
      className={enabled ? "bg-foreground" : "bg-foreground/12"}
      disabled={!enabled}
      onPress={generating ? stop : send}
    >
      <LayoutAnimationConfig skipEntering>
        {generating ? (
          <Animated.View key="stop" className={LAYER} entering={STOP_ARRIVE} exiting={FadeOut.duration(120)}>
            <View className="size-[11px] rounded-[2px] bg-background" />
          </Animated.View>
        ) : (
          <Animated.View key="send" className={LAYER} entering={FadeIn.duration(160)} exiting={ARROW_LAUNCH}>
            <Icon
              icon={ArrowUp}
              strokeWidth={2.4}
              className={`size-[22px] ${enabled ? "text-background" : "text-foreground/38"}`}
            />
          </Animated.View>
        )}
      </LayoutAnimationConfig>
    </ComposerButton>
  );
}
