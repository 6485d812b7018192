import type { ReactNode } from "react";
import { Pressable, ScrollView, View } from "react-native";
import { KeyboardAvoidingView } from "react-native-keyboard-controller";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";

import { ModalLayer } from "@/platform/interaction/modal-layer";

import { Text } from "../text/text";
import { Backdrop } from "./backdrop";

type DialogFrameProps = {
  title: string;
  message?: string;
  role?: "dialog" | "alertdialog";
  progress: SharedValue<number>;
  isLeaving: boolean;
  onDismiss: () => void;
  onShow?: () => void;
  /** Between the message and the buttons. */
  children?: ReactNode;
  buttons: readonly DialogButtonProps[];
};

type DialogButtonProps = { label: string; isDestructive?: boolean; onPress: () => void };

export const DIALOG_ENTER_MS = 180;
export const DIALOG_LEAVE_MS = 120;

export function DialogFrame({
  title,
  message,
  role,
  progress,
  isLeaving,
  onDismiss,
  onShow,
  children,
  buttons,
}: DialogFrameProps) {
  const style = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ scale: 0.94 + 0.06 * progress.get() }],
  }));
  return (
    <ModalLayer label={title} role={role} isLeaving={isLeaving} onClose={onDismiss} onShow={onShow}>
      <Backdrop strength={progress} onPress={onDismiss} />
      <KeyboardAvoidingView behavior="padding" className="flex-1" pointerEvents="box-none">
        <View className="flex-1 items-center justify-center px-6 py-safe-offset-6" pointerEvents="box-none">
          <Animated.View
            style={style}
            className="max-h-full w-full max-w-85 rounded-[28px] border border-card bg-card pt-6 pb-3 shadow-float dark:border-border"
          >
            <ScrollView
              style={{ flexGrow: 0 }}
              contentContainerClassName="gap-2 px-6"
              bounces={false}
              keyboardShouldPersistTaps="handled"
            >
              <Text variant="title-3" weight="semibold" tone="default" role="heading">
                {title}
              </Text>
              {message !== undefined && (
                <Text variant="callout" tone="muted">
                  {message}
                </Text>
              )}
              {children}
            </ScrollView>
            <View className="flex-row flex-wrap justify-end gap-1 px-2 pt-3">
              {buttons.map((button) => (
                <DialogButton key={button.label} {...button} />
              ))}
            </View>
          </Animated.View>
        </View>
      </KeyboardAvoidingView>
    </ModalLayer>
  );
}

function DialogButton({ label, isDestructive = false, onPress }: DialogButtonProps) {
  return (
    <Pressable
      role="button"
      onPress={onPress}
      className="min-h-11 justify-center rounded-full px-4 py-2 active:bg-accent"
    >
      <Text variant="callout" weight="semibold" tone={isDestructive ? "destructive" : "default"}>
        {label}
      </Text>
    </Pressable>
  );
}
