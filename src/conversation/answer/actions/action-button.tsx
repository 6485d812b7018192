import type { Ref } from "react";
import { Pressable, View } from "react-native";

import { Icon, type IconGlyph } from "@/design/text/icon";

type FaceProps = { icon: IconGlyph; active?: boolean; filled?: boolean };

function ActionIcon({ icon, active = false, filled = false }: FaceProps) {
  return (
    <Icon
      icon={icon}
      filled={filled}
      strokeWidth={1.9}
      className={active ? "size-[17px] text-foreground" : "size-[17px] text-muted-foreground"}
    />
  );
}

type ActionButtonProps = FaceProps & { ref?: Ref<View>; label: string; onPress: () => void };

/** A quiet round button below an answer. */
export function ActionButton({ ref, label, onPress, ...face }: ActionButtonProps) {
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      hitSlop={{ top: 8, bottom: 8, left: 4, right: 4 }}
      className="size-8 items-center justify-center rounded-full active:bg-muted"
      onPress={onPress}
    >
      <ActionIcon {...face} />
    </Pressable>
  );
}

/** What was done once and for all, in the place of its button. */
export function DoneAction({ label, ...face }: FaceProps & { label: string }) {
  return (
    <View role="img" accessible aria-label={label} className="size-8 items-center justify-center rounded-full bg-muted">
      <ActionIcon {...face} active filled />
    </View>
  );
}
