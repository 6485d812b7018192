import { useEffect, useReducer, useState, type ComponentType, type ReactNode } from "react";
import { ScrollView, useWindowDimensions, View } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";
import { KeyboardAvoidingView } from "react-native-keyboard-controller";
import Animated, {
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withSpring,
  type SharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import { useText } from "@/i18n";
import { ModalLayer } from "@/platform/interaction/modal-layer";

import { SPRING } from "../theme/motion";
import { Backdrop } from "./backdrop";
import { usePresence } from "./presence";
import { SheetGrabber } from "./sheet-grabber";
import { snapSheet } from "./snap-sheet";

export type BottomSheetProps = {
  isOpen: boolean;
  /** Asked for by a swipe down, a tap outside, back or Escape; the caller closes the sheet. */
  onClose: () => void;
  /** As high as its content, or a share of the window; a half sheet can be pulled up to a full one. */
  size: "content" | "half" | "full";
  /** What a screen reader calls it. */
  label?: string;
  /** What the sheet lies in, instead of a layer over the whole app. */
  host?: ComponentType<SheetHostProps>;
  /** The height of what lies over the lower end of the sheet. A half sheet is higher by as much. */
  coveredHeight?: SharedValue<number>;
  children: ReactNode;
};

export type SheetHostProps = Pick<BottomSheetProps, "onClose" | "label" | "children"> & {
  isLeaving: boolean;
  /** How much of the sheet is in sight, 0 to 1. */
  inSight: SharedValue<number>;
};

const ENTER_MS = 380;
const LEAVE_MS = 220;

export function BottomSheet(props: BottomSheetProps) {
  const { shown, isPresent, openCount, ...motion } = usePresence(props, props.isOpen, ENTER_MS, LEAVE_MS);
  return isPresent ? <Sheet key={openCount} {...shown} {...motion} /> : null;
}

function Sheet({
  isOpen,
  onClose,
  size,
  label,
  host: Host = AppLayer,
  coveredHeight,
  children,
  progress,
  isLeaving,
}: BottomSheetProps & { progress: SharedValue<number>; isLeaving: boolean }) {
  const window = useWindowDimensions();
  /** The height that the host has for the sheet. */
  const availableHeight = useSharedValue(window.height);
  /** The height of the sheet. */
  const height = useSharedValue(window.height);
  /** How far the sheet was dragged from where it opened, downwards. */
  const offset = useSharedValue(0);
  const offsetAtDragStart = useSharedValue(0);

  /** The height at which a half or full sheet opens. */
  const restingHeight = useDerivedValue(() =>
    size === "half"
      ? Math.min(window.height / 2 + (coveredHeight?.get() ?? 0), availableHeight.get())
      : availableHeight.get(),
  );
  const pullUpRange = useDerivedValue(() => availableHeight.get() - restingHeight.get());

  const [closeRequests, countCloseRequest] = useReducer((count: number) => count + 1, 0);
  function requestClose() {
    onClose();
    countCloseRequest();
  }
  // A caller may keep the sheet open, as while it saves: then the sheet returns from where it was dragged to.
  useEffect(() => {
    if (isOpen && closeRequests > 0) offset.set(withSpring(0, SPRING.panelOut));
  }, [closeRequests, isOpen, offset]);

  const drag = Gesture.Pan()
    .activeOffsetY([-10, 10])
    .failOffsetX([-20, 20])
    .onStart(() => offsetAtDragStart.set(offset.get()))
    .onUpdate(({ translationY }) => offset.set(Math.max(-pullUpRange.get(), offsetAtDragStart.get() + translationY)))
    .onEnd(({ velocityY }) => {
      const targetOffset = snapSheet({
        offset: offset.get(),
        velocity: velocityY,
        height: height.get(),
        pullUpRange: pullUpRange.get(),
      });
      if (targetOffset === "closed") scheduleOnRN(requestClose);
      else offset.set(withSpring(targetOffset, SPRING.panelOut));
    });

  const translateY = useDerivedValue(() => (1 - progress.get()) * height.get() + Math.max(0, offset.get()));
  const inSight = useDerivedValue(() => Math.max(0, 1 - translateY.get() / height.get()));
  const style = useAnimatedStyle(() => ({
    transform: [{ translateY: translateY.get() }],
    height: size === "content" ? "auto" : restingHeight.get() + Math.max(0, -offset.get()),
    paddingBottom: coveredHeight?.get() ?? 0,
  }));

  return (
    <Host label={label} isLeaving={isLeaving} inSight={inSight} onClose={onClose}>
      <View
        className="flex-1 items-center justify-end"
        pointerEvents="box-none"
        onLayout={({ nativeEvent }) => availableHeight.set(nativeEvent.layout.height)}
      >
        <GestureDetector gesture={drag}>
          <Animated.View
            style={style}
            className="max-h-full w-full overflow-hidden rounded-t-[28px] bg-card shadow-float"
            onLayout={({ nativeEvent }) => height.set(nativeEvent.layout.height)}
          >
            <SheetGrabber />
            {size === "content" ? <SheetContent>{children}</SheetContent> : children}
          </Animated.View>
        </GestureDetector>
      </View>
    </Host>
  );
}

/** Takes the keyboard, and keeps the sheet above it. */
function AppLayer({ label, isLeaving, inSight, onClose, children }: SheetHostProps) {
  const t = useText();
  return (
    <ModalLayer label={label} isLeaving={isLeaving} onClose={onClose}>
      <Backdrop strength={inSight} label={t("common.close")} onPress={onClose} />
      <KeyboardAvoidingView
        behavior="padding"
        className="w-full max-w-160 flex-1 self-center pt-safe-offset-3"
        pointerEvents="box-none"
      >
        {children}
      </KeyboardAvoidingView>
    </ModalLayer>
  );
}

/**
 * Scrolls only if the content is too high for the window, because a swipe that scrolls can't move the sheet. Keeps the
 * content above the system's navigation bar.
 */
function SheetContent({ children }: { children: ReactNode }) {
  const [height, setHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);
  return (
    <ScrollView
      style={{ flexGrow: 0 }}
      contentContainerClassName="pb-safe"
      keyboardShouldPersistTaps="handled"
      overScrollMode="never"
      scrollEnabled={contentHeight > Math.ceil(height)}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onContentSizeChange={(_width, measured) => setContentHeight(Math.floor(measured))}
    >
      {children}
    </ScrollView>
  );
}
