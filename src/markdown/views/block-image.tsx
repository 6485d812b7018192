import { Image } from "expo-image";
import { useState } from "react";
import { Pressable, View } from "react-native";

import { useLoadAttempt } from "@/utils/use-load-attempt";

import type { Block } from "../document";
import { useMarkdownContext } from "./markdown-context";
import { useTextMedia, WithheldMedia } from "./text-media";

const MAX_HEIGHT = 320;
/** Used until the image has loaded. */
const DEFAULT_RATIO = 16 / 9;

type PictureProps = Omit<Extract<Block, { kind: "image" }>, "kind"> & { gap: number };

export function BlockImage({ url, label, target, gap }: PictureProps) {
  const { measures, openLink } = useMarkdownContext();
  const [ratio, setRatio] = useState(DEFAULT_RATIO);
  const { attempt, settle } = useLoadAttempt();
  const media = useTextMedia(url);
  if (!media) return null;
  if (!media.mayLoad) {
    return (
      <View style={{ marginTop: gap }}>
        <WithheldMedia media={media} kind="image" />
      </View>
    );
  }
  const image = (
    <Image
      key={attempt}
      source={media.url}
      accessibilityLabel={label}
      contentFit="cover"
      transition={150}
      onError={() => settle("missing")}
      onLoad={({ source }) => setRatio(source.width / source.height || DEFAULT_RATIO)}
      style={{
        width: "100%",
        aspectRatio: ratio,
        maxHeight: MAX_HEIGHT,
        borderRadius: measures.blockRadius,
        marginTop: target ? 0 : gap,
      }}
    />
  );
  if (!target) return image;
  return (
    <Pressable role="link" aria-label={label} onPress={() => openLink(target)} style={{ marginTop: gap }}>
      {image}
    </Pressable>
  );
}
