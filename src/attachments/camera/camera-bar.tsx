/*
 * Draws the controls that float over the camera: a shutter in the middle of the bar and, after it,
 * a button that unfolds two options, flip and flash. The flash setting and the camera's actions
 * come in as props; the one state kept here is whether the options are unfolded. Touches and
 * accessibility follow plain booleans, while opacity and movement follow the shared values `fade`
 * and `unfold`, which the animated styles read.
 */
import { useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  type SharedValue,
} from "react-native-reanimated";

import { Glass } from "@/design/panels/glass";
import { mix, SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { hapticSelect } from "@/utils/haptics";

import { BOTTOM_BAR, CAMERA, COLORS } from "../panel-sizes";
import { SheetIcon, type SheetIconName } from "../sheet/sheet-icon";
import { GlassButton, SheetBar, type SheetBarPlace } from "./sheet-bar";

/**
 * All of `SheetBarPlace` is handed on to the bar unchanged; the fields added here serve the
 * shutter and the options.
 */
type CameraBarProps = SheetBarPlace & {
  flash: "off" | "on";
  onCapture: () => void;
  onFlip: () => void;
  onToggleFlash: () => void;
};

const { controlSize, backIcon } = BOTTOM_BAR;
const { shutterSize, shutterPadding, optionIcon, optionGap, optionStartScale } = CAMERA;

/** What floats over the camera: the way back, the shutter and the camera's options. */
export function CameraBar({ flash, onCapture, onFlip, onToggleFlash, ...place }: CameraBarProps) {
  // The shutter is placed by hand, outside the row's flow, so it needs `width`: half of what is
  // left over puts it in the middle, whatever stands at the two ends. The same sum for `top` turns
  // negative if the shutter is taller than the row, and it then stands out equally above and
  // below.
  const { width, active, fade } = place;
  return (
    <SheetBar {...place}>
      <View
        className="absolute"
        style={{ left: (width - shutterSize) / 2, top: (controlSize - shutterSize) / 2 }}
        pointerEvents={active ? "box-none" : "none"}
      >
        <Shutter active={active} fade={fade} onPress={onCapture} />
      </View>
      <Options active={active} fade={fade} flash={flash} onFlip={onFlip} onToggleFlash={onToggleFlash} />
    </SheetBar>
  );
}

type Shown = Pick<SheetBarPlace, "active" | "fade">;

function Shutter({ active, fade, onPress }: Shown & { onPress: () => void }) {
  const t = useText();
  // Only the disc takes this opacity; the glass around it is told through `active`.
  const disc = useAnimatedStyle(() => ({ opacity: fade.get() }));
  return (
    <Pressable
      role="button"
      aria-label={t("attachments.camera.takePhoto")}
      className="active:opacity-70"
      onPress={onPress}
    >
      <Glass
        radius={shutterSize / 2}
        active={active}
        style={{ width: shutterSize, height: shutterSize, padding: shutterPadding }}
      >
        <Animated.View className="flex-1 rounded-full" style={[{ backgroundColor: COLORS.text }, disc]} />
      </Glass>
    </Pressable>
  );
}

type OptionsProps = Shown & Pick<CameraBarProps, "flash" | "onFlip" | "onToggleFlash">;

/** One button that unfolds the others above it. */
function Options({ active, fade, flash, onFlip, onToggleFlash }: OptionsProps) {
  const t = useText();
  // Labels, touches and accessibility need a render and read this state, while `unfold` carries
  // the same choice as a number for the animation. Both have to change together, as they do in
  // `toggle`.
  const [isExpanded, setExpanded] = useState(false);
  const unfold = useSharedValue(0);
  // The dots are gone half way through, and the clamp holds their opacity between 0 and 1 if the
  // spring runs past its ends. At 0.4 the dots and the cross both stand at 0.2, before `fade` is
  // multiplied in.
  const dots = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0, 0.5], [1, 0], "clamp") * fade.get(),
  }));
  const cross = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0.3, 0.8], [0, 1], "clamp") * fade.get(),
    transform: [{ rotate: `${mix(unfold.get(), -90, 0)}deg` }],
  }));

  function toggle() {
    hapticSelect();
    setExpanded(!isExpanded);
    // Setting the state does not change `isExpanded` within this call, so true still means that
    // the options were open and now fold back to 0.
    unfold.set(isExpanded ? withSpring(0, SPRING.panelOut) : withSpring(1, SPRING.panel));
  }

  // The options stay mounted while folded, so both conditions are needed to keep unseen buttons
  // from taking touches.
  const option = { isShown: active && isExpanded, fade, unfold };
  return (
    <View style={{ width: controlSize, height: controlSize }} pointerEvents={active ? "box-none" : "none"}>
      <Option {...option} place={1} icon="camera-flip" label={t("attachments.camera.flip")} onPress={onFlip} />
      <Option
        {...option}
        place={2}
        icon={flash === "on" ? "flash" : "flash-off"}
        label={t(flash === "on" ? "attachments.camera.turnFlashOff" : "attachments.camera.turnFlashOn")}
        onPress={onToggleFlash}
      />
      <GlassButton
        label={t(isExpanded ? "attachments.camera.hideOptions" : "attachments.camera.options")}
        active={active}
        expanded={isExpanded}
        onPress={toggle}
      >
        <Animated.View style={dots}>
          <SheetIcon name="ellipsis" size={optionIcon} color={COLORS.text} />
        </Animated.View>
        <Animated.View className="items-center justify-center" style={[StyleSheet.absoluteFill, cross]}>
          <SheetIcon name="close" size={backIcon} color={COLORS.text} />
        </Animated.View>
      </GlassButton>
    </View>
  );
}

type OptionProps = {
  /** Counted upwards from the button that unfolds them. */
  place: number;
  icon: SheetIconName;
  label: string;
  isShown: boolean;
  fade: SharedValue<number>;
  unfold: SharedValue<number>;
  onPress: () => void;
};

function Option({ place, icon, label, isShown, fade, unfold, onPress }: OptionProps) {
  const rise = place * (controlSize + optionGap);
  // The move is listed before the scale, so the distance is not shrunk along with the button. The
  // minus sign makes it go up.
  const position = useAnimatedStyle(() => ({
    transform: [{ translateY: -rise * unfold.get() }, { scale: mix(unfold.get(), optionStartScale, 1) }],
  }));
  const glyph = useAnimatedStyle(() => ({
    opacity: interpolate(unfold.get(), [0.2, 0.8], [0, 1], "clamp") * fade.get(),
  }));
  return (
    <Animated.View
      className="absolute"
      style={position}
      pointerEvents={isShown ? "auto" : "none"}
      aria-hidden={!isShown}
      importantForAccessibility={isShown ? "auto" : "no-hide-descendants"}
    >
      <GlassButton label={label} active={isShown} onPress={onPress}>
        <Animated.View style={glyph}>
          <SheetIcon name={icon} size={optionIcon} color={COLORS.text} />
        </Animated.View>
      </GlassButton>
    </Animated.View>
  );
}
