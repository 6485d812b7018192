import { useContext } from "react";
import { Pressable, ScrollView, StyleSheet, useWindowDimensions, View, type GestureResponderEvent } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";

import { useText } from "@/i18n";
import { afterInteractions } from "@/platform/after-interactions";
import { ModalLayer } from "@/platform/modal-layer";
import { hapticPress } from "@/utils/haptics";

import { usePresence } from "../dialogs/presence";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "../text/text";
import { Glass } from "./glass";
import { HoldMenuIcon, type HoldMenuIconName } from "./hold-menu-icon";
import { placeHoldMenu, ROW_HEIGHT } from "./hold-menu-place";
import { MENU, SURFACE_RADIUS } from "./panel-constants";
import { usePanelTheme } from "./panel-theme";

export type { HoldMenuIconName } from "./hold-menu-icon";

/** Where the finger is, in points from the window's top left. */
export type HoldMenuAnchor = { x: number; y: number };

export type HoldMenuRow = {
  key: string;
  label: string;
  icon: HoldMenuIconName;
  onPress: () => void;
  destructive?: boolean;
  /** The menu stays, as when the row changes what it offers. */
  keepOpen?: boolean;
};

export type HoldMenuProps = {
  /** Null while the menu is closed. */
  anchor: HoldMenuAnchor | null;
  rows: readonly HoldMenuRow[];
  /** The caller sets the anchor to null. */
  onClose: () => void;
  width?: number;
};

const ENTER_MS = 160;
const LEAVE_MS = 100;
const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };
const DESTRUCTIVE = { light: "#DC2626", dark: "#F87171" };

/** The anchor for the menu of what was pressed. */
export function readLongPress({ nativeEvent }: GestureResponderEvent): HoldMenuAnchor {
  hapticPress();
  return { x: nativeEvent.pageX, y: nativeEvent.pageY };
}

export function HoldMenu(props: HoldMenuProps) {
  const { shown, isPresent, progress } = usePresence(props, props.anchor !== null, ENTER_MS, LEAVE_MS);
  return isPresent && shown.anchor ? <OpenMenu {...shown} anchor={shown.anchor} progress={progress} /> : null;
}

type OpenMenuProps = HoldMenuProps & { anchor: HoldMenuAnchor; progress: SharedValue<number> };

function OpenMenu({ anchor, rows, onClose, width = 240, progress }: OpenMenuProps) {
  const t = useText();
  const theme = usePanelTheme();
  const window = useWindowDimensions();
  const insets = useContext(SafeAreaInsetsContext) ?? NO_INSETS;
  const { left, top, height, scrolls } = placeHoldMenu({ anchor, rowCount: rows.length, width, window, insets });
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
    <ModalLayer onClose={onClose}>
      <Pressable
        role="button"
        aria-label={t("drawer.closeMenu")}
        onPress={onClose}
        className="absolute inset-0 web:cursor-default"
      />
      <Animated.View
        style={[{ position: "absolute", left, top, transformOrigin: [anchor.x - left, anchor.y - top, 0] }, opening]}
      >
        <Glass
          radius={SURFACE_RADIUS}
          fallbackTint={theme.materialFlat}
          className="shadow-float"
          style={{ width, borderWidth: StyleSheet.hairlineWidth, borderColor: theme.edge }}
        >
          <ScrollView
            style={{ maxHeight: height, borderRadius: SURFACE_RADIUS }}
            contentContainerStyle={{ paddingVertical: MENU.paddingVertical }}
            scrollEnabled={scrolls}
            bounces={scrolls}
          >
            {rows.map((row) => (
              <MenuRow
                key={row.key}
                row={row}
                color={row.destructive ? DESTRUCTIVE[theme.scheme] : theme.text}
                onPress={() => press(row)}
              />
            ))}
          </ScrollView>
        </Glass>
      </Animated.View>
    </ModalLayer>
  );
}

function MenuRow({ row, color, onPress }: { row: HoldMenuRow; color: string; onPress: () => void }) {
  return (
    <Pressable
      role="button"
      aria-label={row.label}
      onPress={onPress}
      className="flex-row items-center pl-5"
      style={{ height: ROW_HEIGHT }}
    >
      <HoldMenuIcon name={row.icon} size={22} color={color} />
      <View className="flex-1 pr-4 pl-3.5">
        <Text
          variant="body"
          numberOfLines={1}
          maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
          style={{ color }}
        >
          {row.label}
        </Text>
      </View>
    </Pressable>
  );
}
