import type { Ref } from "react";
import { Pressable, type PressableProps, type View } from "react-native";

import { cn } from "../text/cn";
import { Icon, type IconGlyph } from "../text/icon";
import { BUTTON_VARIANTS, type ButtonVariant } from "./button-variants";
import { Spinner } from "./spinner";

type Look = { container: string; icon: string; spinner?: string; strokeWidth?: number };

const LOOKS = {
  ...(BUTTON_VARIANTS satisfies Record<ButtonVariant, Look>),
  /** Floats above a list or a conversation. */
  outline: { container: "border border-border bg-card active:bg-muted", icon: "text-foreground" },
  /** For an action that matters less than the text beside it. */
  quiet: { container: "active:bg-accent", icon: "text-muted-foreground", strokeWidth: 1.9 },
  /** Removes the item on which it is drawn, such as a chip. */
  remove: { container: "bg-muted-foreground", icon: "text-background" },
  /** For a place on a picture, which may have any colour. */
  shade: {
    container: "bg-black/40 active:bg-black/60",
    icon: "text-white",
    spinner: "border-[1.5px] border-white/30 border-t-white",
  },
  /** For a background that is black in both colour schemes. */
  "on-black": { container: "active:bg-white/15", icon: "text-white" },
} satisfies Record<string, Look>;

const SIZES = {
  xs: { container: "size-5", glyph: "size-3" },
  sm: { container: "size-8", glyph: "size-[17px]" },
  md: { container: "size-10", glyph: "size-5" },
  lg: { container: "size-11", glyph: "size-5" },
  xl: { container: "size-12", glyph: "size-6" },
};

export type IconButtonProps = Omit<PressableProps, "children" | "disabled"> & {
  ref?: Ref<View>;
  icon: IconGlyph;
  /** What a screen reader says: the button shows no text. */
  label: string;
  variant?: keyof typeof LOOKS;
  size?: keyof typeof SIZES;
  isLoading?: boolean;
  disabled?: boolean;
  /** For a glyph of another size. */
  iconClassName?: string;
};

/** A round button with a glyph. */
export function IconButton({
  icon,
  label,
  variant = "primary",
  size = "md",
  isLoading = false,
  disabled = false,
  className,
  iconClassName,
  ...props
}: IconButtonProps) {
  const look: Look = LOOKS[variant];
  const measures = SIZES[size];
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      aria-busy={isLoading}
      disabled={disabled}
      hitSlop={4}
      className={cn(
        "items-center justify-center rounded-full active:opacity-70",
        look.container,
        measures.container,
        disabled && "opacity-40",
        className,
      )}
      {...props}
    >
      {isLoading ? (
        <Spinner className={cn(measures.glyph, look.spinner)} />
      ) : (
        <Icon
          icon={icon}
          className={cn(measures.glyph, look.icon, iconClassName)}
          strokeWidth={look.strokeWidth ?? 2.2}
        />
      )}
    </Pressable>
  );
}
