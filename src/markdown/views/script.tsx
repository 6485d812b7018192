import type { ReactNode } from "react";
import { Text, View } from "react-native";

import type { MarkdownLook } from "./look";

export type ScriptProps = { isRaised: boolean; look: MarkdownLook; children: ReactNode };

/** Text beside a line's middle. A view stands on the line's base, with some room below its own letters. */
export function Script({ isRaised, look, children }: ScriptProps) {
  const shift = look.measures.letter * (isRaised ? -0.1 : 0.45);
  return (
    <View style={{ transform: [{ translateY: shift }] }}>
      <Text className={`font-sans text-caption ${look.tone.text}`}>{children}</Text>
    </View>
  );
}
