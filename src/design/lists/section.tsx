/*
 * Draws an optional heading above a card and puts a line before each row but the first, so three
 * rows get two lines. `Children.toArray` drops null and false children, so a row left out by a
 * condition leaves no stray line.
 */
import { Children, type ReactNode } from "react";
import { View } from "react-native";

import { Text } from "../text/text";

/** A card of rows with hairlines between them. */
export function Section({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <View className="mb-6">
      {title !== undefined && (
        <Text variant="footnote" weight="medium" tone="muted" role="heading" className="mx-9 mb-2">
          {title}
        </Text>
      )}
      <View className="mx-5 overflow-hidden rounded-xl bg-muted">
        {Children.toArray(children).map((row, index) => [
          index > 0 && <View key={`line ${index}`} className="ml-4 h-px bg-border" />,
          row,
        ])}
      </View>
    </View>
  );
}
