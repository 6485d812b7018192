import type { ReactNode, Ref } from "react";
import { Pressable, type GestureResponderEvent, type View } from "react-native";

import { cn } from "@/design/text/cn";
import { Icon, type IconProps } from "@/design/text/icon";
import { useAppColorScheme } from "@/design/theme/appearance";
import { COMPOSER } from "@/design/theme/chat-sizes";

const SIZE = COMPOSER.button;

type ComposerButtonProps = {
  ref?: Ref<View>;
  label: string;
  onPress: (event: GestureResponderEvent) => void;
  className?: string;
  disabled?: boolean;
  /** For a button that opens something: whether it is open. */
  expanded?: boolean;
  /** Shows a press by its opacity instead of a ripple, and takes presses close to its edge as well. */
  dims?: boolean;
  children: ReactNode;
};

/** A round button on the composer's card. */
export function ComposerButton({
  ref,
  label,
  onPress,
  className,
  disabled,
  expanded,
  dims,
  children,
}: ComposerButtonProps) {
  return (
    <Pressable
      ref={ref}
      className={cn("items-center justify-center rounded-full", dims && "active:opacity-70", className)}
      style={{ width: SIZE, height: SIZE }}
      android_ripple={dims ? undefined : { radius: SIZE / 2, borderless: true }}
      hitSlop={dims ? 4 : undefined}
      role="button"
      aria-label={label}
      aria-expanded={expanded}
      disabled={disabled}
      onPress={onPress}
    >
      {children}
    </Pressable>
  );
}

/** Light lines on a dark background look thicker, so they are drawn thinner. */
const STROKE = { light: 2.2, dark: 1.8 };

export function ComposerIcon({ className, ...props }: IconProps) {
  const strokeWidth = STROKE[useAppColorScheme()];
  return <Icon className={cn("size-[22px] text-foreground", className)} strokeWidth={strokeWidth} {...props} />;
}
