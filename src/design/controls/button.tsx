/*
 * Draws a labelled button from two lookups: the variant gives the colours, the size gives the
 * measures. While it loads, the content turns transparent but stays in the layout, and a spinner
 * is laid over it.
 */
import type { ReactNode } from "react";
import { Pressable, View, type PressableProps } from "react-native";

import { cn } from "../text/cn";
import { Icon, type IconGlyph } from "../text/icon";
import { Text } from "../text/text";
import { BUTTON_VARIANTS, type ButtonSize, type ButtonVariant } from "./button-variants";
import { Spinner } from "./spinner";

/**
 * `as const` keeps the label entries as literal names, which the Text variant needs. The small
 * size adds 4 to its touch area on each side.
 */
const SIZES = {
  sm: { container: "min-h-9 px-3.5 py-1.5", gap: "gap-1.5", label: "subhead", glyph: "size-4", hitSlop: 4 },
  md: { container: "min-h-12 px-5 py-2", gap: "gap-2", label: "body", glyph: "size-5", hitSlop: undefined },
} as const;

/**
 * `children` is left out because the button draws its own content, and `disabled` is declared
 * again below as a plain boolean.
 */
export type ButtonProps = Omit<PressableProps, "children" | "disabled"> & {
  /** Also what a screen reader says. */
  label: string;
  icon?: IconGlyph;
  /** Drawn before the icon, such as a brand's logo. */
  leading?: ReactNode;
  variant?: ButtonVariant;
  size?: ButtonSize;
  isLoading?: boolean;
  disabled?: boolean;
};

/**
 * The remaining props are spread after the button's own, so a caller's `hitSlop`, for example,
 * replaces the one of the size. `className` is taken out and merged instead.
 */
export function Button({
  label,
  icon,
  leading,
  variant = "primary",
  size = "md",
  isLoading = false,
  disabled = false,
  className,
  ...props
}: ButtonProps) {
  const look = BUTTON_VARIANTS[variant];
  const measures = SIZES[size];
  // Loading blocks presses as well, but only a button that is disabled without loading is dimmed,
  // so the spinner keeps its full strength.
  const isDisabled = disabled || isLoading;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={isDisabled}
      aria-busy={isLoading}
      disabled={isDisabled}
      hitSlop={measures.hitSlop}
      className={cn(
        "items-center justify-center rounded-full active:opacity-70",
        look.container,
        measures.container,
        disabled && !isLoading && "opacity-50",
        className,
      )}
      {...props}
    >
      {/* The hidden content keeps the button's width while it loads. */}
      <View className={cn("max-w-full flex-row items-center justify-center", measures.gap, isLoading && "opacity-0")}>
        {leading}
        {icon && <Icon icon={icon} className={cn("shrink-0", measures.glyph, look.icon)} />}
        <Text variant={measures.label} weight="semibold" tone={look.tone} className="shrink text-center">
          {label}
        </Text>
      </View>
      {isLoading && (
        <View className="absolute inset-0 items-center justify-center" aria-hidden>
          <Spinner className={cn(measures.glyph, look.spinner)} />
        </View>
      )}
    </Pressable>
  );
}
