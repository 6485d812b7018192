/*
 * Draws a centred message with an optional button below it, for a sheet that has no content to
 * show. It keeps no state: text, label and what a tap does all come from the caller.
 */
import { Pressable, View } from "react-native";

import { COLORS } from "../panel-sizes";
import { Text } from "@/design/text/text";

/**
 * Label and handler come as one object, so a button cannot be given one without the other.
 */
type SheetPlaceholderProps = { message: string; action?: { label: string; onPress: () => void } };

/** Stands where there is nothing to show yet, and says why. */
export function SheetPlaceholder({ message, action }: SheetPlaceholderProps) {
  return (
    <View className="flex-1 items-center justify-center gap-4 px-12">
      <Text variant="subhead" className="text-center" style={{ color: COLORS.placeholder }}>
        {message}
      </Text>
      {action && (
        <Pressable
          role="button"
          className="rounded-full px-5 py-2.5 active:opacity-70"
          style={{ backgroundColor: COLORS.accentGlass }}
          onPress={action.onPress}
        >
          <Text variant="subhead" weight="semibold" style={{ color: COLORS.text }}>
            {action.label}
          </Text>
        </Pressable>
      )}
    </View>
  );
}
