import type { Ref } from "react";
import { Pressable, type View } from "react-native";

import { Icon, type IconGlyph } from "../text/icon";

type HeaderButtonProps = {
  ref?: Ref<View>;
  icon: IconGlyph;
  label: string;
  disabled?: boolean;
  onPress: () => void;
};

/** A button in the header of a stack's screen, for its `headerLeft` and `headerRight`. Its icon ends 20 points from the edge. */
export function HeaderButton({ ref, icon, label, disabled = false, onPress }: HeaderButtonProps) {
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={4}
      className="-mx-1 size-10 items-center justify-center rounded-full active:bg-muted disabled:opacity-40"
      onPress={onPress}
    >
      <Icon icon={icon} className="size-6 text-foreground" />
    </Pressable>
  );
}
