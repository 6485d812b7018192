import type { ReactNode, Ref } from "react";
import { Pressable, type View } from "react-native";

import { BUTTON } from "./composer-geometry";

type ComposerButtonProps = {
  ref?: Ref<View>;
  label: string;
  onPress: () => void;
  /** None unless given. */
  color?: string;
  disabled?: boolean;
  children: ReactNode;
};

/** A round button on the composer's card. */
export function ComposerButton({ ref, label, onPress, color, disabled, children }: ComposerButtonProps) {
  return (
    <Pressable
      ref={ref}
      className="items-center justify-center rounded-full"
      style={{ width: BUTTON, height: BUTTON, backgroundColor: color }}
      android_ripple={{ radius: BUTTON / 2, borderless: true }}
      role="button"
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
    >
      {children}
    </Pressable>
  );
}
