import { Pressable, type PressableProps } from "react-native";

import { cn } from "../text/cn";
import { Icon, type IconGlyph } from "../text/icon";
import { BUTTON_VARIANTS, type ButtonSize, type ButtonVariant } from "./button-variants";

const SIZES = {
  sm: { container: "size-8", glyph: "size-[17px]" },
  md: { container: "size-10", glyph: "size-5" },
};

export type IconButtonProps = Omit<PressableProps, "children" | "disabled"> & {
  icon: IconGlyph;
  /** The button's only name. */
  label: string;
  variant?: ButtonVariant;
  size?: ButtonSize;
  disabled?: boolean;
};

export function IconButton({
  icon,
  label,
  variant = "primary",
  size = "md",
  disabled = false,
  className,
  ...props
}: IconButtonProps) {
  const look = BUTTON_VARIANTS[variant];
  const measures = SIZES[size];
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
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
      <Icon icon={icon} className={cn(measures.glyph, look.icon)} strokeWidth={2.2} />
    </Pressable>
  );
}
