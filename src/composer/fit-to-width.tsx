/*
 * Renders the children twice: once unseen at the largest size to measure their natural width, and
 * once visibly at the size derived from it. The children must therefore give the same content for
 * both calls, differing only in the font.
 */
import { type ReactNode, useState } from "react";
import { type LayoutChangeEvent, View } from "react-native";

export type FittedFont = { fontSize: number; lineHeight: number };

type FitToWidthProps = {
  children: (font: FittedFont) => ReactNode;
  lineHeightRatio?: number;
  maxFontSize: number;
  minFontSize: number;
};

/** Fills a little less than the width, because rounding could otherwise wrap the last word. */
const FILL_RATIO = 0.97;

function useWidth() {
  const [width, setWidth] = useState(0);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const next = nativeEvent.layout.width;
    // Ignores changes of up to half a pixel, so that rounding in the layout doesn't cause further
    // renders.
    setWidth((current) => (Math.abs(next - current) > 0.5 ? next : current));
  };
  return [width, onLayout] as const;
}

/** Draws one line at the largest font size at which it fits. */
export function FitToWidth({ children, lineHeightRatio = 1.2, maxFontSize, minFontSize }: FitToWidthProps) {
  const [available, onAvailableLayout] = useWidth();
  const [content, onContentLayout] = useWidth();
  const fontAt = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * lineHeightRatio) });
  // Until both widths are known the scale is 1. With 300 available and 400 measured at size 40, it
  // is 291 / 400, which gives 29.1. Below the minimum size the text no longer shrinks and may
  // wrap.
  const scale = available > 0 && content > 0 ? (available * FILL_RATIO) / content : 1;
  const fontSize = Math.max(minFontSize, Math.min(maxFontSize, maxFontSize * scale));
  return (
    <View className="w-full flex-row flex-wrap items-baseline justify-center" onLayout={onAvailableLayout}>
      <View className="pointer-events-none absolute inset-x-0 h-0 overflow-hidden opacity-0" aria-hidden>
        <View className="w-[10000px] flex-row">
          <View className="flex-row" onLayout={onContentLayout}>
            {children(fontAt(maxFontSize))}
          </View>
        </View>
      </View>
      {children(fontAt(fontSize))}
    </View>
  );
}
