/*
 * Draws the row over the camera's lower edge: back on the left, the shutter in the middle and the
 * unfolding options on the right. Photo, flip and flash go straight to the `Camera` object passed
 * in, whose `flash` also picks the icon and label of the flash option. Whether the options are
 * open is kept here, once as state for labels and touches and once as the shared value `unfold`
 * for the animation. `isActive` decides what can be used, and `fade` how much of the icons and the
 * shutter's disc is seen.
 */
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import Ellipsis from "lucide-react-native/icons/ellipsis";
import SwitchCamera from "lucide-react-native/icons/switch-camera";
import X from "lucide-react-native/icons/x";
import Zap from "lucide-react-native/icons/zap";
import ZapOff from "lucide-react-native/icons/zap-off";
import { useState, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  type SharedValue,
} from "react-native-reanimated";

import { Glass } from "@/design/panels/glass";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { mix, SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { useInert } from "@/platform/interaction/inert";
import { hapticSelect } from "@/utils/haptics";

import type { PanelLayout } from "../panel/panel-layout";
import type { Camera } from "./use-camera";

/**
 * Used three ways: as padding at both ends of the row, and on top of the layout's `bottomInset`
 * below it.
 */
const INSET = 25;
const BUTTON = 46;
/**
 * Larger than the row, which is as high as `BUTTON`. Centring it gives a top of (46 - 68) / 2 =
 * -11, so it stands out by 11 above and below.
 */
const SHUTTER = 68;
const OPTION_GAP = 10;
/**
 * The scale of a folded option; it grows to 1 as `unfold` reaches 1.
 */
const OPTION_START_SCALE = 0.35;
const GLYPH = "size-[22px] text-white";

type Visibility = {
  /** Whether it can be used. */
  isActive: boolean;
  /** Its opacity, from 0 to 1. */
  fade: SharedValue<number>;
};

type CameraControlsProps = Visibility & { camera: Camera; layout: PanelLayout; onBack: () => void };

/** What floats over the camera's lower edge: the way back to the menu, the shutter and the camera's options. */
export function CameraControls({ camera, layout, isActive, fade, onBack }: CameraControlsProps) {
  const t = useText();
  const { left, cameraWidth: width, bottomInset } = layout;
  // With "box-none" the row itself lets touches through to what lies beneath, while its buttons
  // still take theirs. It is set after the props from `useInert` are spread, so it wins over a
  // `pointerEvents` among them.
  const touches = isActive ? "box-none" : "none";
  const glyph = useAnimatedStyle(() => ({ opacity: fade.get() }));
  return (
    <View
      className="absolute flex-row items-center justify-between"
      style={{ left, width, bottom: bottomInset + INSET, height: BUTTON, paddingHorizontal: INSET }}
      {...useInert(!isActive)}
      pointerEvents={touches}
    >
      <GlassButton label={t("attachments.sheet.backToMenu")} isActive={isActive} onPress={onBack}>
        <Animated.View style={glyph}>
          <Icon icon={ChevronLeft} className={GLYPH} />
        </Animated.View>
      </GlassButton>
      <View
        className="absolute"
        style={{ left: (width - SHUTTER) / 2, top: (BUTTON - SHUTTER) / 2 }}
        pointerEvents={touches}
      >
        <Shutter isActive={isActive} fade={fade} onPress={camera.takePhoto} />
      </View>
      <Options isActive={isActive} fade={fade} camera={camera} />
    </View>
  );
}

type GlassButtonProps = {
  label: string;
  isActive: boolean;
  /**
   * Passed only by the button that unfolds the options; for the others it stays undefined, so no
   * expanded state is announced.
   */
  expanded?: boolean;
  onPress: () => void;
  children: ReactNode;
};

function GlassButton({ label, isActive, expanded, onPress, children }: GlassButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-expanded={expanded}
      className="rounded-full active:opacity-70"
      onPress={onPress}
    >
      <Glass
        radius={BUTTON / 2}
        active={isActive}
        className="items-center justify-center"
        style={{ width: BUTTON, height: BUTTON }}
      >
        {children}
      </Glass>
    </Pressable>
  );
}

/**
 * The padding of 4 on each side leaves 68 - 8 = 60 for the white disc, and the glass shows as a
 * ring around it.
 */
function Shutter({ isActive, fade, onPress }: Visibility & { onPress: () => void }) {
  const t = useText();
  const disc = useAnimatedStyle(() => ({ opacity: fade.get() }));
  return (
    <Pressable
      role="button"
      aria-label={t("attachments.camera.takePhoto")}
      className="rounded-full active:opacity-70"
      onPress={onPress}
    >
      <Glass radius={SHUTTER / 2} active={isActive} style={{ width: SHUTTER, height: SHUTTER, padding: 4 }}>
        <Animated.View className="flex-1 rounded-full bg-white" style={disc} />
      </Glass>
    </Pressable>
  );
}

/** One button that unfolds the others above it. */
function Options({ isActive, fade, camera }: Visibility & { camera: Camera }) {
  const t = useText();
  const [isExpanded, setExpanded] = useState(false);
  // Starts at 0 to match `isExpanded` being false. A shared value can move on each frame without
  // rendering the buttons again.
  const unfold = useSharedValue(0);
  const dots = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0, 0.5], [1, 0], "clamp") * fade.get(),
  }));
  // The cross comes in from 0.3 to 0.8 while the dots leave from 0 to 0.5, so the two overlap for
  // a short while and the button is never left without a sign. It turns upright from -90 degrees
  // on the way.
  const cross = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0.3, 0.8], [0, 1], "clamp") * fade.get(),
    transform: [{ rotate: `${mix(unfold.get(), -90, 0)}deg` }],
  }));

  function toggle() {
    hapticSelect();
    setExpanded(!isExpanded);
    // Reads the value from before the tap, just as the line above does, so state and animation
    // head the same way. A tap during the movement sends `unfold` to the other end from wherever
    // it is.
    unfold.set(isExpanded ? withSpring(0, SPRING.panelOut) : withSpring(1, SPRING.panel));
  }

  // An open option must also give way when the whole row is switched off, since `isExpanded` is
  // changed by nothing but `toggle`.
  const option = { isActive: isActive && isExpanded, fade, unfold };
  // The icon shows the present setting, the label what a tap will do: with the flash on, a lit
  // icon and the words for turning it off.
  const hasFlash = camera.flash === "on";
  return (
    <View style={{ width: BUTTON, height: BUTTON }} pointerEvents={isActive ? "box-none" : "none"}>
      <Option {...option} place={1} icon={SwitchCamera} label={t("attachments.camera.flip")} onPress={camera.flip} />
      <Option
        {...option}
        place={2}
        icon={hasFlash ? Zap : ZapOff}
        label={t(hasFlash ? "attachments.camera.turnFlashOff" : "attachments.camera.turnFlashOn")}
        onPress={camera.toggleFlash}
      />
      <GlassButton
        label={t(isExpanded ? "attachments.camera.hideOptions" : "attachments.camera.options")}
        isActive={isActive}
        expanded={isExpanded}
        onPress={toggle}
      >
        <Animated.View style={dots}>
          <Icon icon={Ellipsis} className={GLYPH} />
        </Animated.View>
        <Animated.View className="items-center justify-center" style={[StyleSheet.absoluteFill, cross]}>
          <Icon icon={X} className={GLYPH} />
        </Animated.View>
      </GlassButton>
    </View>
  );
}

type OptionProps = Visibility & {
  /** 1 for the option next to the button that unfolds them, 2 for the one above it. */
  place: number;
  icon: IconGlyph;
  label: string;
  unfold: SharedValue<number>;
  onPress: () => void;
};

function Option({ place, icon, label, isActive, fade, unfold, onPress }: OptionProps) {
  // With 46 for the button and 10 for the gap, place 1 rises by 56 and place 2 by 112.
  const rise = place * (BUTTON + OPTION_GAP);
  const position = useAnimatedStyle(() => ({
    transform: [{ translateY: -rise * unfold.get() }, { scale: mix(unfold.get(), OPTION_START_SCALE, 1) }],
  }));
  // Stays at 0 until `unfold` passes 0.2, while the option is still close to the button it comes
  // from, and is complete at 0.8. Multiplying by `fade` lets it vanish with the rest of the row.
  const glyph = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0.2, 0.8], [0, 1], "clamp") * fade.get(),
  }));
  // `useInert` is called within the returned element, yet it is a hook like the others and has to
  // run on every render.
  return (
    <Animated.View className="absolute" style={position} {...useInert(!isActive)}>
      <GlassButton label={label} isActive={isActive} onPress={onPress}>
        <Animated.View style={glyph}>
          <Icon icon={icon} className={GLYPH} />
        </Animated.View>
      </GlassButton>
    </Animated.View>
  );
}
