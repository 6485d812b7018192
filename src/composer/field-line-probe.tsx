import { useLayoutEffect } from "react";
import { PixelRatio, useWindowDimensions } from "react-native";

import { useComposerLayout } from "@/chat/store/chat-provider";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

/** An unseen line of body text: its height is what a line of the field takes on this device. */
export function FieldLineProbe() {
  const t = useText();
  const { height } = useWindowDimensions();
  const setMetrics = useComposerLayout((layout) => layout.setMetrics);
  useLayoutEffect(() => setMetrics({ windowHeight: height }), [height, setMetrics]);
  return (
    <Text
      variant="body"
      className="pointer-events-none absolute opacity-0"
      numberOfLines={1}
      aria-hidden
      onLayout={({ nativeEvent }) => setMetrics({ line: PixelRatio.roundToNearestPixel(nativeEvent.layout.height) })}
    >
      {t("composer.placeholder")}
    </Text>
  );
}
