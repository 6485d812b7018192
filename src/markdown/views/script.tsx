import type { ReactNode } from "react";
import { Text, View } from "react-native";

import type { MarkdownContext } from "./markdown-context";

export type ScriptProps = { isRaised: boolean; context: MarkdownContext; children: ReactNode };

/** Superscript or subscript text. Android can only shift views, not text, and puts a view on top of the baseline. */
export function Script({ isRaised, context, children }: ScriptProps) {
  const shift = context.measures.fontSize * (isRaised ? -0.1 : 0.45);
  return (
    <View style={{ transform: [{ translateY: shift }] }}>
      <Text className={`font-sans text-caption ${context.tone.text}`}>{children}</Text>
    </View>
  );
}
