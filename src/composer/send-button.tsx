import ArrowUp from "lucide-react-native/icons/arrow-up";
import { Pressable, View } from "react-native";
import Animated, { FadeIn, FadeOut, Keyframe, LayoutAnimationConfig } from "react-native-reanimated";

import { useChatGeneration, useChatSend, useChatStop, useChatThreadLoading } from "@/chat/store/chat-provider";
import { useComposerColors } from "@/design/theme/composer-colors";
import { EASE_IN, EASE_OUT } from "@/design/theme/motion";
import { useText } from "@/i18n";

import { BUTTON } from "./composer-geometry";
import { useCanSend } from "./use-can-send";

const ARROW_LAUNCH = new Keyframe({
  from: { opacity: 1, transform: [{ translateY: 0 }] },
  to: { opacity: 0, transform: [{ translateY: -14 }], easing: EASE_IN },
}).duration(200);

const STOP_ARRIVE = new Keyframe({
  from: { opacity: 0, transform: [{ scale: 0.4 }] },
  to: { opacity: 1, transform: [{ scale: 1 }], easing: EASE_OUT },
}).duration(220);

const LAYER = "absolute inset-0 items-center justify-center";

/** Sends the prompt; while an answer runs it stops that instead. */
export function ComposerSendButton() {
  const t = useText();
  const colors = useComposerColors();
  const generating = useChatGeneration();
  const loading = useChatThreadLoading();
  const canSend = useCanSend();
  const send = useChatSend();
  const stop = useChatStop();

  const enabled = generating || (!loading && canSend);
  const content = enabled ? colors.actionContent : colors.disabledActionContent;
  return (
    <Pressable
      style={{
        width: BUTTON,
        height: BUTTON,
        borderRadius: BUTTON / 2,
        backgroundColor: enabled ? colors.action : colors.disabledAction,
      }}
      android_ripple={{ radius: BUTTON / 2, borderless: true }}
      accessibilityRole="button"
      accessibilityLabel={generating ? t("composer.stopGenerating") : t("composer.sendMessage")}
      accessibilityState={{ disabled: !enabled }}
      disabled={!enabled}
      onPress={generating ? stop : send}
    >
      <LayoutAnimationConfig skipEntering>
        {generating ? (
          <Animated.View key="stop" className={LAYER} entering={STOP_ARRIVE} exiting={FadeOut.duration(120)}>
            <View style={{ width: 11, height: 11, borderRadius: 2, backgroundColor: colors.actionContent }} />
          </Animated.View>
        ) : (
          <Animated.View key="send" className={LAYER} entering={FadeIn.duration(160)} exiting={ARROW_LAUNCH}>
            <ArrowUp size={22} strokeWidth={2.4} color={content} />
          </Animated.View>
        )}
      </LayoutAnimationConfig>
    </Pressable>
  );
}
