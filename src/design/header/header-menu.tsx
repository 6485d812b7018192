/*
 * Shows a menu that grows out of the button that opened it. useHeaderMenu measures the button and
 * keeps an anchor, made of one horizontal and one vertical distance; HeaderMenu mounts OpenMenu
 * for as long as there is one. The same anchor decides the menu's position, its greatest height
 * and the corner it scales from. Choosing an item closes the menu first and runs the action a
 * moment later.
 */
import { useEffect, useState } from "react";
import { Pressable, ScrollView, useWindowDimensions, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";

import { useText } from "@/i18n";
import { ModalLayer } from "@/platform/modal-layer";

import { Icon, type IconGlyph } from "../text/icon";
import { Text } from "../text/text";
import { EASE_OUT_EXPO } from "../theme/motion";

const ENTER_MS = 200;
/** The menu is off the screen by then, and a dialog that the item opens gets the focus. */
const ACTION_DELAY_MS = 80;
/** Keeps the menu's end clear of the system's own bar. */
const MARGIN = 24;

/**
 * The label is also the item's React key, so it has to be unique within a menu.
 */
export type HeaderMenuItem = {
  icon: IconGlyph;
  label: string;
  subtitle?: string;
  destructive?: boolean;
  disabled?: boolean;
  onPress: () => void;
};

/** The corner that the menu grows from, by its distances from the window's edges. */
type MenuAnchor = ({ left: number } | { right: number }) & ({ top: number } | { bottom: number });

/** Below this share of the window's height, a menu grows upwards. */
const LOW = 0.7;

/** The state of a menu that opens over the button that was pressed, towards the middle of the window. */
export function useHeaderMenu() {
  const window = useWindowDimensions();
  const [anchor, setAnchor] = useState<MenuAnchor>();
  return {
    anchor,
    // The anchor is set later, in the callback, and a null button does nothing. In a window of 400
    // by 800, a button 40 wide and high at x 340 and y 50 has its centre at 360, so the anchor is
    // right 20 and top 50. At y 600, beyond 560, it gets bottom 160 instead of a top.
    openOver: (button: View | null) =>
      button?.measureInWindow((x, y, width, height) =>
        setAnchor({
          ...(x + width / 2 < window.width / 2 ? { left: x } : { right: window.width - x - width }),
          ...(y < window.height * LOW ? { top: y } : { bottom: window.height - y - height }),
        }),
      ),
    close: () => setAnchor(undefined),
  };
}

/**
 * Must name the anchored corner, or the menu would shift away from the button while it scales. An
 * anchor of right and top gives "top right".
 */
const originOf = (anchor: MenuAnchor) => `${"top" in anchor ? "top" : "bottom"} ${"left" in anchor ? "left" : "right"}`;

type HeaderMenuProps = {
  anchor: MenuAnchor | undefined;
  title?: string;
  items: readonly HeaderMenuItem[];
  onClose: () => void;
};

/**
 * Mounting afresh for each opening starts the progress at 0 again, so the entrance plays every
 * time.
 */
export function HeaderMenu({ anchor, ...menu }: HeaderMenuProps) {
  return anchor ? <OpenMenu anchor={anchor} {...menu} /> : null;
}

function OpenMenu({ anchor, title, items, onClose }: HeaderMenuProps & { anchor: MenuAnchor }) {
  const t = useText();
  const window = useWindowDimensions();
  // What remains beyond the anchored edge: a top of 50 in a window 800 high leaves 726. Longer
  // menus scroll.
  const maxHeight = window.height - MARGIN - ("top" in anchor ? anchor.top : anchor.bottom);
  const progress = useSharedValue(0);
  useEffect(() => progress.set(withTiming(1, { duration: ENTER_MS, easing: EASE_OUT_EXPO })), [progress]);
  const style = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ scale: 0.6 + 0.4 * progress.get() }],
  }));

  // Closing unmounts this component, but the timer doesn't depend on it, so the action still runs.
  const choose = ({ onPress }: HeaderMenuItem) => {
    onClose();
    setTimeout(onPress, ACTION_DELAY_MS);
  };

  return (
    <ModalLayer label={title ?? items.map(({ label }) => label).join(", ")} onClose={onClose}>
      <Pressable
        role="button"
        aria-label={t("drawer.header.dismissMenu")}
        className="absolute inset-0 web:cursor-default"
        onPress={onClose}
      />
      <Animated.View
        role="menu"
        className="absolute w-52 overflow-hidden rounded-2xl border border-border bg-card shadow-float"
        style={[{ ...anchor, maxHeight, transformOrigin: originOf(anchor) }, style]}
      >
        <ScrollView contentContainerClassName="py-1.5" keyboardShouldPersistTaps="handled" alwaysBounceVertical={false}>
          {title !== undefined && (
            <Text role="heading" variant="footnote" tone="muted" numberOfLines={2} className="px-4 pt-1.5 pb-2">
              {title}
            </Text>
          )}
          {items.map((item) => (
            <MenuItem key={item.label} {...item} onPress={() => choose(item)} />
          ))}
        </ScrollView>
      </Animated.View>
    </ModalLayer>
  );
}

/**
 * The onPress that arrives here is the one from OpenMenu, which replaces the item's own in order
 * to close the menu first.
 */
function MenuItem({ icon, label, subtitle, destructive = false, disabled = false, onPress }: HeaderMenuItem) {
  return (
    <Pressable
      role="menuitem"
      aria-disabled={disabled}
      disabled={disabled}
      className="min-h-11 flex-row items-center gap-3 px-4 py-2 active:bg-muted disabled:opacity-40"
      onPress={onPress}
    >
      <Icon icon={icon} className={`size-4.5 ${destructive ? "text-destructive" : "text-foreground"}`} />
      <View className="flex-1">
        <Text variant="subhead" tone={destructive ? "destructive" : "default"}>
          {label}
        </Text>
        {subtitle !== undefined && (
          <Text variant="caption" tone="muted" numberOfLines={1}>
            {subtitle}
          </Text>
        )}
      </View>
    </Pressable>
  );
}
