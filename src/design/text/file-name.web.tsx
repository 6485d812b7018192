import { useState } from "react";
import { View, type LayoutChangeEvent } from "react-native";

import { splitCharacters } from "@/utils/characters";

import type { FileNameProps } from "./file-name";
import { Text } from "./text";

/** How many characters at the end are always shown. */
const END = 9;

const ruler = document.createElement("canvas").getContext("2d");

/** As much of the name's beginning as fits before its end. */
function shorten(name: string, { width, font }: { width: number; font: string }): string {
  if (!ruler) return name;
  ruler.font = font;
  const widthOf = (text: string) => ruler.measureText(text).width;
  // The room is rounded by up to half a point. A name that just fits must stay whole, a shortened one must fit surely.
  if (widthOf(name) <= width + 0.5) return name;
  const letters = splitCharacters(name);
  const end = `…${letters.slice(-END).join("")}`;
  let start = letters.slice(0, -END);
  while (start.length > 0 && widthOf(start.join("") + end) > width - 0.5) start = start.slice(0, -1);
  return start.join("") + end;
}

/**
 * Browsers can only cut a text at its end, so the name is shortened here. The whole name stays beneath it, invisible:
 * it keeps the width to measure, and screen readers read it.
 */
export function FileName({ children, className, ...look }: FileNameProps) {
  const [room, setRoom] = useState({ width: Infinity, font: "" });
  function measure({ nativeEvent }: LayoutChangeEvent) {
    const { layout, target } = nativeEvent as typeof nativeEvent & { target: Element };
    setRoom({ width: layout.width, font: getComputedStyle(target).font });
  }
  const short = shorten(children, room);
  const isWhole = short === children;
  return (
    <View className={className}>
      <Text numberOfLines={1} className={isWhole ? undefined : "opacity-0"} {...look} onLayout={measure}>
        {children}
      </Text>
      {!isWhole && (
        <Text aria-hidden numberOfLines={1} className="absolute inset-0" {...look}>
          {short}
        </Text>
      )}
    </View>
  );
}
