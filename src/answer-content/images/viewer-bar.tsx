/*
 * Draws the bar at the top of the image viewer, with a close button, a counter and the buttons to
 * save and share the picture in view. Its owner decides whether it is shown, and a drag on the
 * picture hides it as well. The picture is turned into a named file at the moment of a press, and
 * the state of that action comes back as an icon or as disabled buttons.
 */
import { LinearGradient } from "expo-linear-gradient";
import { View } from "react-native";
import Animated, { useAnimatedStyle, withTiming, type SharedValue } from "react-native-reanimated";

import { IconButton, type IconButtonProps } from "@/design/controls/icon-button";
import { ICONS } from "@/design/header/icons";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { MEDIA_LABELS } from "../media-actions";
import { useMediaActions } from "../use-media-actions";
import { imageFileOf, type ChatImage } from "./chat-image";

/**
 * Used in both directions, for showing and for hiding.
 */
const FADE = { duration: 160 };
/** How far the shade reaches below the bar. */
const OVERHANG = 24;

type ViewerBarProps = {
  /** The one in view. */
  image: ChatImage;
  /**
   * Counted from 0, while the counter starts at 1: index 2 of 3 pictures reads "3 of 3".
   */
  index: number;
  /**
   * With a single picture there is no counter.
   */
  count: number;
  /**
   * Hiding changes the opacity and the touches but does not unmount the bar, so its buttons can
   * still get a keyboard's focus.
   */
  isShown: boolean;
  /** Called when a button of the hidden bar gets the focus from a keyboard. */
  onReveal: () => void;
  /**
   * Shared with the page and the backdrop; the bar reads it and does not write it.
   */
  dismiss: SharedValue<number>;
  onClose: () => void;
};

export function ViewerBar({ image, index, count, isShown, onReveal, dismiss, onClose }: ViewerBarProps) {
  const t = useText();
  // Saving and sharing have one state in common, so while either is running both buttons are
  // disabled.
  const { status, isBusy, save, share } = useMediaActions("image");
  // The bar needs both conditions. As soon as `dismiss` leaves 0 it fades out, however short the
  // drag, and it fades in again when the value is back at exactly 0, provided isShown is still
  // true.
  const fade = useAnimatedStyle(() => ({ opacity: withTiming(isShown && dismiss.get() === 0 ? 1 : 0, FADE) }));
  // "box-none" lets touches between the buttons through to the picture below, and the shade takes
  // none at all, although it reaches 24 below the bar.
  return (
    <Animated.View
      style={fade}
      className="absolute inset-x-0 top-0 flex-row justify-between pt-safe-offset-1 px-safe-offset-1"
      pointerEvents={isShown ? "box-none" : "none"}
      onFocus={onReveal}
    >
      <LinearGradient
        pointerEvents="none"
        colors={["rgba(0,0,0,0.7)", "rgba(0,0,0,0)"]}
        style={{ position: "absolute", top: 0, left: 0, right: 0, bottom: -OVERHANG }}
      />
      <View className="flex-row items-center gap-1" pointerEvents="box-none">
        <BarButton icon={ICONS.close} label={t("common.close")} testID="image-viewer-close" onPress={onClose} />
        {count > 1 && (
          <Text variant="callout" weight="semibold" tone="on-fill">
            {t("chat.imageViewer.counter", { current: index + 1, total: count })}
          </Text>
        )}
      </View>
      <View className="flex-row items-center gap-1" pointerEvents="box-none">
        <BarButton
          icon={status === "saved" ? ICONS.check : ICONS.download}
          label={t(MEDIA_LABELS.image.save)}
          testID="image-viewer-save"
          disabled={isBusy}
          onPress={() => save(imageFileOf(image))}
        />
        <BarButton
          icon={ICONS.share}
          label={t(MEDIA_LABELS.image.share)}
          testID="image-viewer-share"
          disabled={isBusy}
          onPress={() => share(imageFileOf(image))}
        />
      </View>
    </Animated.View>
  );
}

/**
 * The props are spread last, so a caller can replace the variant or the size.
 */
const BarButton = (props: IconButtonProps) => <IconButton variant="on-black" size="xl" {...props} />;
