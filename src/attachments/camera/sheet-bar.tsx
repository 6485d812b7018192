import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";

import { Glass } from "@/design/panels/glass";
import { useText } from "@/i18n";

import { BOTTOM_BAR, COLORS } from "../panel-sizes";
import { SheetIcon } from "../sheet/sheet-icon";

export type SheetBarPlace = {
  left: number;
  width: number;
  /** From the window's lower edge to the panel's. */
  bottomInset: number;
  /** Whether it takes touches. What shows of it follows `fade`. */
  active: boolean;
  fade: SharedValue<number>;
  onBack: () => void;
};

const { controlSize, inset, backIcon } = BOTTOM_BAR;

type GlassButtonProps = {
  label: string;
  active: boolean;
  expanded?: boolean;
  onPress: () => void;
  children: ReactNode;
};

/** A round control that floats over the camera. */
export function GlassButton({ label, active, expanded, onPress, children }: GlassButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-expanded={expanded}
      className="active:opacity-70"
      onPress={onPress}
    >
      <Glass
        radius={controlSize / 2}
        active={active}
        className="items-center justify-center"
        style={{ width: controlSize, height: controlSize }}
      >
        {children}
      </Glass>
    </Pressable>
  );
}

/** The row of controls over the lower edge of the large face, beginning with the way back to the menu. */
export function SheetBar({
  left,
  width,
  bottomInset,
  active,
  fade,
  onBack,
  children,
}: SheetBarPlace & { children: ReactNode }) {
  const t = useText();
  const glyph = useAnimatedStyle(() => ({ opacity: fade.get() }));
  return (
    <View
      className="absolute flex-row items-center justify-between"
      style={{ left, width, bottom: bottomInset + inset, height: controlSize, paddingHorizontal: inset }}
      pointerEvents={active ? "box-none" : "none"}
    >
      <GlassButton label={t("attachments.sheet.backToMenu")} active={active} onPress={onBack}>
        <Animated.View style={glyph}>
          <SheetIcon name="chevron-left" size={backIcon} color={COLORS.text} />
        </Animated.View>
      </GlassButton>
      {children}
    </View>
  );
}
