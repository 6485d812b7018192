import { useContext, useEffect, useState } from "react";
import { Pressable, ScrollView, StyleSheet, useWindowDimensions, View, type GestureResponderEvent } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";

import { useText } from "@/i18n";
import { afterInteractions } from "@/platform/interaction/after-interactions";
import { ModalLayer } from "@/platform/interaction/modal-layer";
import { hapticPress } from "@/utils/haptics";

import { usePresence } from "../dialogs/presence";
import { ICONS, type IconName } from "../header/icons";
import { Icon } from "../text/icon";
import { Text } from "../text/text";
import { useHeldView } from "./held-view";
import { PADDING, placeHoldMenu, ROW_HEIGHT } from "./hold-menu-place";

/** Where the finger is, in points from the window's top left. */
export type HoldMenuAnchor = { x: number; y: number };

export type HoldMenuRow = {
  /** Needed if two rows may have the same label, or if it changes while the menu is open. */
  key?: string;
  label: string;
  /** A second line. */
  detail?: string;
  icon: IconName;
  onPress: () => void;
  destructive?: boolean;
  disabled?: boolean;
  /** The menu stays open after a press, as when the row opens a list of folders in its place. */
  keepOpen?: boolean;
};

export type HoldMenuProps = {
  /** Null while the menu is closed. */
  anchor: HoldMenuAnchor | null;
  title?: string;
  /** False or undefined in place of a row that the user isn't offered. */
  rows: readonly (HoldMenuRow | false | undefined)[];
  /** The caller sets the anchor to null. */
  onClose: () => void;
  width?: number;
};

const ENTER_MS = 160;
const LEAVE_MS = 100;
const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };

/** The point at which a view was pressed: its middle if a screen reader or a key did it, which have no position. */
export function readPress({ nativeEvent, target }: GestureResponderEvent): HoldMenuAnchor {
  useHeldView.setState({ touched: target });
  // A phone's screen reader sends no place, a browser's keyboard the place 0, 0.
  if (nativeEvent?.pageX || nativeEvent?.pageY) return { x: nativeEvent.pageX, y: nativeEvent.pageY };
  const { x, y, width, height } = target.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

export function readLongPress(event: GestureResponderEvent): HoldMenuAnchor {
  hapticPress();
  return readPress(event);
}

export function HoldMenu(props: HoldMenuProps) {
  const { shown, isPresent, ...motion } = usePresence(props, props.anchor !== null, ENTER_MS, LEAVE_MS);
  if (!isPresent || !shown.anchor) return null;
  return <OpenMenu {...shown} anchor={shown.anchor} rows={shown.rows.filter((row) => !!row)} {...motion} />;
}

type OpenMenuProps = Omit<HoldMenuProps, "rows"> & {
  anchor: HoldMenuAnchor;
  rows: readonly HoldMenuRow[];
  progress: SharedValue<number>;
  isLeaving: boolean;
};

function OpenMenu({ anchor, title, rows, onClose, width: usualWidth = 240, progress, isLeaving }: OpenMenuProps) {
  const t = useText();
  const window = useWindowDimensions();
  const insets = useContext(SafeAreaInsetsContext) ?? NO_INSETS;
  /** Large text makes the rows higher. */
  const [rowHeight, setRowHeight] = useState(ROW_HEIGHT);
  const { left, top, width, height, scrolls } = placeHoldMenu({
    anchor,
    rowCount: rows.length,
    rowHeight,
    width: usualWidth * window.fontScale,
    window,
    insets,
  });
  useEffect(() => () => useHeldView.setState({ touched: null }), []);
  const opening = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ scale: 0.9 + 0.1 * progress.get() }],
  }));

  function press(row: HoldMenuRow) {
    if (row.keepOpen) {
      row.onPress();
      return;
    }
    onClose();
    afterInteractions(row.onPress);
  }

  return (
    <ModalLayer label={title ?? rows.map(({ label }) => label).join(", ")} isLeaving={isLeaving} onClose={onClose}>
      <Pressable
        role="button"
        aria-label={t("drawer.closeMenu")}
        focusable={false}
        tabIndex={-1}
        onPress={onClose}
        className="absolute inset-0 web:cursor-default"
      />
      <Animated.View
        style={[{ position: "absolute", left, top, transformOrigin: [anchor.x - left, anchor.y - top, 0] }, opening]}
      >
        <View
          className="rounded-[30px] border-border bg-panel shadow-float"
          style={{ width, borderWidth: StyleSheet.hairlineWidth }}
        >
          <ScrollView
            className="rounded-[30px]"
            style={{ maxHeight: height }}
            contentContainerStyle={{ paddingVertical: PADDING }}
            keyboardShouldPersistTaps="handled"
            scrollEnabled={scrolls}
            bounces={scrolls}
            onContentSizeChange={(_width, measured) =>
              setRowHeight((measured - 2 * PADDING) / Math.max(1, rows.length))
            }
          >
            {title !== undefined && (
              <Text role="heading" variant="footnote" tone="muted" numberOfLines={2} className="mx-5 mt-1 mb-2">
                {title}
              </Text>
            )}
            {rows.map((row) => (
              <MenuRow key={row.key ?? row.label} row={row} onPress={() => press(row)} />
            ))}
          </ScrollView>
        </View>
      </Animated.View>
    </ModalLayer>
  );
}

function MenuRow({ row, onPress }: { row: HoldMenuRow; onPress: () => void }) {
  const { label, detail, icon, destructive = false, disabled } = row;
  return (
    <Pressable
      role="button"
      aria-label={detail === undefined ? label : `${label}, ${detail}`}
      disabled={disabled}
      onPress={onPress}
      className="flex-row items-center py-2 pl-5 disabled:opacity-40"
      style={{ minHeight: ROW_HEIGHT }}
    >
      <Icon
        icon={ICONS[icon]}
        strokeWidth={1.9}
        className={`size-[22px] ${destructive ? "text-destructive" : "text-foreground"}`}
      />
      <View className="flex-1 pr-4 pl-3.5">
        <Text variant="body" tone={destructive ? "destructive" : "default"}>
          {label}
        </Text>
        {detail !== undefined && (
          <Text variant="caption" tone="muted">
            {detail}
          </Text>
        )}
      </View>
    </Pressable>
  );
}
