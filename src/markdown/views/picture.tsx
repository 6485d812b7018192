import { Image } from "expo-image";
import { useState } from "react";

import { safeLink } from "@/platform/safe-link";

import { useLook } from "./look";

const HIGHEST = 320;
/** Until the picture has told its own. */
const FIRST_RATIO = 16 / 9;

export function Picture({ url, label, gap }: { url: string; label: string; gap: number }) {
  const { measures } = useLook();
  const [ratio, setRatio] = useState(FIRST_RATIO);
  if (safeLink(url)?.kind !== "page") return null;
  return (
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
        marginTop: gap,
      }}
    />
  );
}
