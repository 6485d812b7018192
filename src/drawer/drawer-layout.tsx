import { useEffect, useEffectEvent, type ReactNode } from "react";
import { Keyboard, Pressable, useWindowDimensions, View } from "react-native";
import { Gesture, GestureDetector, State } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue, withSpring, type SharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { SPRING } from "@/design/theme/motion";
import { useText } from "@/i18n";
import { useBackPress } from "@/platform/interaction/back-press";
import { ignoreNextClick } from "@/platform/interaction/click-after-drag";
import { useIgnoreEarlyTaps } from "@/platform/interaction/accidental-taps";
import { useInert } from "@/platform/interaction/inert";

import { drawerWidthIn, minmax, opensOnRelease, SWIPE_ACTIVE_OFFSET, SWIPE_EDGE_WIDTH } from "./drawer-motion";

type DrawerLayoutProps = {
  open: boolean;
  /** An animation that opens or closes the drawer is under way: `onSettle` has not been called since. */
  isSettling: boolean;
  onOpen: () => void;
  onClose: () => void;
  /** Called when the drawer has stopped moving. */
  onSettle: () => void;
  onDragChange: (isDragging: boolean) => void;
  /** A closed drawer can be pulled out from any place, not only from the edge. */
  swipeAnywhere?: boolean;
  drawerContent: ReactNode;
  /** What the drawer pushes aside. */
  children: ReactNode;
};

const PUSHED_SHADOW = { boxShadow: "0px 0px 16px rgba(0, 0, 0, 0.15)" };
/** A finger that rests so long has opened the menu of a row. Moving it afterwards must not drag the drawer. */
const HOLD_MS = 500;
/** Ends the spring half a point before its target: heavy views wait for its end. */
const REST_ENERGY = 2e-6;
const CLOSED_PANEL_SCALE = 0.95;
const CLOSED_PANEL_DIM = 0.5;

function now(): number {
  "worklet";
  return Date.now();
}

/** The app with a drawer that pushes it aside. It moves on the UI thread, so it stays smooth while the app is busy. */
export function DrawerLayout({
  open,
  isSettling,
  onOpen,
  onClose,
  onSettle,
  onDragChange,
  swipeAnywhere = false,
  drawerContent,
  children,
}: DrawerLayoutProps) {
  const t = useText();
  const window = useWindowDimensions();
  const width = drawerWidthIn(window.width);
  /** 0 when closed, 1 when open. Not in points, so that it stays right when the window changes its width. */
  const progress = useSharedValue(open ? 1 : 0);
  const progressAtTouch = useSharedValue(0);
  const touchedAt = useSharedValue(0);
  const isMovingToOpen = useSharedValue(open);

  function animateDrawer(isOpening: boolean, velocity = 0) {
    "worklet";
    isMovingToOpen.set(isOpening);
    progress.set(
      withSpring(isOpening ? 1 : 0, { ...SPRING.drawer, velocity, energyThreshold: REST_ENERGY }, (hasRested) => {
        "worklet";
        if (hasRested) scheduleOnRN(onSettle);
      }),
    );
  }

  function startDrag() {
    onDragChange(true);
    ignoreNextClick();
    Keyboard.dismiss();
  }

  function endDrag(isOpening: boolean) {
    if (isOpening) onOpen();
    else onClose();
    onDragChange(false);
  }

  const drag = Gesture.Pan()
    .withTestId("drawer")
    .activeOffsetX(open ? [-SWIPE_ACTIVE_OFFSET, SWIPE_ACTIVE_OFFSET] : SWIPE_ACTIVE_OFFSET)
    .failOffsetY([-SWIPE_ACTIVE_OFFSET, SWIPE_ACTIVE_OFFSET])
    .hitSlop(open || swipeAnywhere ? 0 : { left: 0, width: SWIPE_EDGE_WIDTH })
    .onTouchesDown(() => touchedAt.set(now()))
    .onTouchesMove(({ state }, gesture) => {
      if (state !== State.ACTIVE && now() - touchedAt.get() >= HOLD_MS) gesture.fail();
    })
    .onBegin(() => progressAtTouch.set(progress.get()))
    .onStart(() => scheduleOnRN(startDrag))
    .onUpdate(({ translationX }) => progress.set(minmax(progressAtTouch.get() + translationX / width, 0, 1)))
    .onEnd((release, isRelease) => {
      // A drag that the system cancels leaves the drawer as it was.
      const isOpening = isRelease ? opensOnRelease(release, open) : open;
      scheduleOnRN(endDrag, isOpening);
      animateDrawer(isOpening, release.velocityX / width);
    });

  const moveDrawer = useEffectEvent(() => {
    if (isMovingToOpen.get() !== open) animateDrawer(open);
    // Opened and closed again within one frame, it has nowhere to move: no animation runs whose end would be reported.
    else if (isSettling && progress.get() === (open ? 1 : 0)) onSettle();
  });
  useEffect(() => moveDrawer(), [open, isSettling]);

  useEffect(() => {
    if (open) Keyboard.dismiss();
  }, [open]);

  useBackPress(open, onClose);
  useIgnoreEarlyTaps(open);
  const inertWhileOpen = useInert(open);
  const inertWhileClosed = useInert(!open);

  const pushed = useAnimatedStyle(() => ({ transform: [{ translateX: progress.get() * width }] }));
  const panel = useAnimatedStyle(() => ({ opacity: progress.get() > 0 ? 1 : 0 }));
  const panelContent = useAnimatedStyle(() => ({
    transform: [{ scale: CLOSED_PANEL_SCALE + (1 - CLOSED_PANEL_SCALE) * progress.get() }],
  }));

  return (
    <GestureDetector gesture={drag} touchAction="pan-y" userSelect="auto">
      <View className="flex-1 overflow-hidden bg-background">
        <Animated.View className="absolute inset-0 z-1 overflow-hidden bg-background" style={[PUSHED_SHADOW, pushed]}>
          <View className="flex-1" {...inertWhileOpen}>
            {children}
          </View>
          <PushedTint progress={progress} />
        </Animated.View>
        <Animated.View className="absolute inset-y-0 left-0" style={[{ width }, panel]} {...inertWhileClosed}>
          <Animated.View className="flex-1" style={[{ transformOrigin: "top left" }, panelContent]}>
            {drawerContent}
          </Animated.View>
          <PanelDim progress={progress} />
        </Animated.View>
        {open && (
          <Pressable
            role="button"
            aria-label={t("drawer.closeDrawer")}
            className="absolute inset-y-0 right-0 z-2 web:cursor-default"
            style={{ width: window.width - width }}
            onPress={onClose}
          />
        )}
      </View>
    </GestureDetector>
  );
}

/** Tints the pushed content while the drawer is open. */
function PushedTint({ progress }: { progress: SharedValue<number> }) {
  const style = useAnimatedStyle(() => ({ opacity: progress.get() }));
  return (
    <Animated.View
      aria-hidden
      pointerEvents="none"
      className="absolute inset-0 border-white/12 bg-card/80 dark:border"
      style={style}
    />
  );
}

/** Darkens the drawer until it is fully open. */
function PanelDim({ progress }: { progress: SharedValue<number> }) {
  const style = useAnimatedStyle(() => ({ opacity: CLOSED_PANEL_DIM * (1 - progress.get()) }));
  return <Animated.View aria-hidden pointerEvents="none" className="absolute inset-0 bg-black" style={style} />;
}
