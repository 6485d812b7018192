import ChevronRight from "lucide-react-native/icons/chevron-right";
import { useEffect, useEffectEvent, useState, type ReactNode } from "react";
import { Pressable, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";

import { useRowState } from "@/chat/store/row-states";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { EASE_OUT_EXPO } from "@/design/theme/motion";
import { useReducedMotion } from "@/design/theme/reduced-motion";

import { useHoldFollow } from "../../conversation-context";
import { ThinkingText } from "../thinking-text";
import { Collapsible } from "./collapsible";

/** A running step opens by itself for this long. */
const PEEK_MS = 2600;
/** A step looks busy for this long after its end, or the label would flicker if the next step follows at once. */
const BUSY_EXTRA_MS = 400;
const ROTATE_MS = 200;

export type DisclosureProps = {
  /** Unique in the conversation. Whether the step is open is kept under it while its row is off screen. */
  stateKey: string;
  /** The step is running. */
  active: boolean;
  busyLabel: string;
  label: string;
  /** There is nothing to open. */
  disabled?: boolean;
  /** The text of the answer has begun, so the step no longer opens by itself. */
  hasAnswer?: boolean;
  /** Called when the user opens it, and when it closes again. */
  onOpenChange?: (isOpen: boolean) => void;
  children: ReactNode;
};

/** "peeking": opened by itself, for a moment. "open": opened by the user. */
type Opening = "peeking" | "open" | "closed";

function useOpening({ stateKey, active, hasAnswer, onOpenChange }: DisclosureProps) {
  const [opening, setOpening] = useRowState<Opening>(stateKey, active ? "peeking" : "closed");
  const isPeeking = opening === "peeking";
  const isOpenedByUser = opening === "open";
  const endPeek = useEffectEvent(() => setOpening("closed"));
  const report = useEffectEvent((isOpen: boolean) => onOpenChange?.(isOpen));

  useEffect(() => {
    if (!isPeeking) return;
    const timer = setTimeout(endPeek, PEEK_MS);
    return () => clearTimeout(timer);
  }, [isPeeking]);
  useEffect(() => {
    if (!isOpenedByUser) return;
    report(true);
    return () => report(false);
  }, [isOpenedByUser]);

  const isOpen = isOpenedByUser || (isPeeking && !hasAnswer);
  return { isOpen, toggle: () => setOpening(isOpen ? "closed" : "open") };
}

function useIsBusy(active: boolean): boolean {
  const [isSettled, setSettled] = useState(!active);
  if (active && isSettled) setSettled(false);
  useEffect(() => {
    if (active) return;
    const timer = setTimeout(() => setSettled(true), BUSY_EXTRA_MS);
    return () => clearTimeout(timer);
  }, [active]);
  return active || !isSettled;
}

function Chevron({ isOpen }: { isOpen: boolean }) {
  const isStill = useReducedMotion();
  const turn = useSharedValue(isOpen ? 1 : 0);
  useEffect(
    () => turn.set(withTiming(isOpen ? 1 : 0, { duration: isStill ? 0 : ROTATE_MS, easing: EASE_OUT_EXPO })),
    [isOpen, isStill, turn],
  );
  const style = useAnimatedStyle(() => ({ transform: [{ rotate: `${90 * turn.get()}deg` }] }));
  return (
    <Animated.View style={style}>
      <Icon icon={ChevronRight} className="size-3 text-muted-foreground/70" />
    </Animated.View>
  );
}

/** One step of an answer: a line that opens to show the details. */
export function Disclosure(props: DisclosureProps) {
  const { active, busyLabel, label, disabled = false, children } = props;
  const opening = useOpening(props);
  const isBusy = useIsBusy(active);
  const holdFollow = useHoldFollow();
  const isOpen = opening.isOpen && !disabled;

  const text = isBusy ? (
    <ThinkingText variant="footnote">{busyLabel}</ThinkingText>
  ) : (
    <Text variant="footnote" tone="muted">
      {label}
    </Text>
  );
  if (disabled) return <View className="self-start py-1">{text}</View>;
  return (
    <View>
      <Pressable
        role="button"
        aria-expanded={isOpen}
        aria-label={isBusy ? busyLabel : label}
        hitSlop={{ top: 12, bottom: 12, left: 8, right: 8 }}
        className="-mx-1.5 flex-row items-center gap-1 self-start rounded-md px-1.5 py-1 active:bg-muted"
        onPress={() => {
          holdFollow();
          opening.toggle();
        }}
      >
        <Chevron isOpen={isOpen} />
        {text}
      </Pressable>
      <Collapsible isOpen={isOpen}>{children}</Collapsible>
    </View>
  );
}

/** The details of a step, with a vertical line on their left. */
export function StepRail({ children }: { children: ReactNode }) {
  return (
    <View className="flex-row pl-1.5">
      <View className="w-px bg-border" />
      <View className="flex-1 gap-1.5 py-1 pl-[11px]">{children}</View>
    </View>
  );
}
