/*
 * Draws a picture across the full width of the text, or nothing if its address isn't a page link.
 * It starts with a guessed ratio and takes the real one on load, which changes its height. With a
 * target, a pressable wraps it and carries the gap instead.
 */
import { Image } from "expo-image";
import { useState } from "react";
import { Pressable } from "react-native";

import { safeLink } from "@/platform/safe-link";

import type { Block } from "../document";
import { useLook } from "./look";

/**
 * At 16:9 the limit takes effect from a width of about 569, and the picture is then cropped.
 */
const HIGHEST = 320;
/** Until the picture has told its own. */
const FIRST_RATIO = 16 / 9;

type PictureProps = Omit<Extract<Block, { kind: "image" }>, "kind"> & { gap: number };

export function Picture({ url, label, target, gap }: PictureProps) {
  const { measures, openLink } = useLook();
  const [ratio, setRatio] = useState(FIRST_RATIO);
  // Stays below the hooks, since React needs them at every render.
  if (safeLink(url)?.kind !== "page") return null;
  const picture = (
    <Image
      source={url}
      accessibilityLabel={label}
      contentFit="cover"
      transition={150}
      onLoad={({ source }) => setRatio(source.width / source.height || FIRST_RATIO)}
      style={{
        width: "100%",
        aspectRatio: ratio,
        maxHeight: HIGHEST,
        borderRadius: measures.blockRadius,
        marginTop: target ? 0 : gap,
      }}
    />
  );
  if (!target) return picture;
  return (
    <Pressable role="link" aria-label={label} onPress={() => openLink(target)} style={{ marginTop: gap }}>
      {picture}
    </Pressable>
  );
}
