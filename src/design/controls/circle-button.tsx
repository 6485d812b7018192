/*
 * Draws a round, bordered button with one glyph. Since no text is shown, `label` serves as its
 * accessible name, and `ref` gives the caller the pressable view itself.
 */
import type { Ref } from "react";
import { Pressable, type View } from "react-native";

import { Icon, type IconGlyph } from "../text/icon";

type CircleButtonProps = { ref?: Ref<View>; icon: IconGlyph; label: string; onPress: () => void };

/** A button that floats above a list. */
export function CircleButton({ ref, icon, label, onPress }: CircleButtonProps) {
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      className="size-11 items-center justify-center rounded-full border border-border bg-card active:bg-muted"
      onPress={onPress}
    >
      <Icon icon={icon} className="size-5 text-foreground" />
    </Pressable>
  );
}
