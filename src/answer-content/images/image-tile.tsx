import { Image, type ImageLoadEventData } from "expo-image";
import { useState, type ReactNode } from "react";
import { Pressable, View } from "react-native";

import { PictureEdge } from "@/design/effects/picture-edge";
import { cn } from "@/design/text/cn";
import { useText } from "@/i18n";
import { IMAGE_BUTTON } from "@/platform/interaction/accessibility-props";
import { useLoadAttempt } from "@/utils/use-load-attempt";

import { tileSource, type ChatImage } from "./chat-image";
import type { Size } from "./image-rows";

const FADE_MS = 150;

export type ImageListProps = { images: readonly ChatImage[]; onOpen: (index: number) => void };

type ImageTileProps = {
  image: ChatImage;
  size: Size;
  radius: number;
  onPress: () => void;
  onLoad?: (source: ImageLoadEventData["source"]) => void;
  onError?: () => void;
  /** Lies over the picture. */
  cover?: ReactNode;
  /** Controls above the tile, which get their own presses. */
  children?: ReactNode;
};

/** A picture in the conversation, which opens when it is pressed. */
export function ImageTile({ image, size, radius, onPress, onLoad, onError, cover, children }: ImageTileProps) {
  const t = useText();
  const source = tileSource(image);
  const [isShown, setShown] = useState(false);
  const { attempt, settle } = useLoadAttempt();
  return (
    <View style={size}>
      <Pressable
        {...IMAGE_BUTTON}
        aria-label={image.fileName ? t("chat.open", { name: image.fileName }) : t("chat.images.openUnnamed")}
        // No background once the picture is there: it would be seen at the edge of the round corners.
        className={cn("size-full overflow-hidden active:opacity-80", !isShown && "bg-muted")}
        style={{ borderRadius: radius }}
        onPress={onPress}
      >
        <Image
          key={attempt}
          source={source}
          recyclingKey={source}
          contentFit="cover"
          transition={FADE_MS}
          draggable={false}
          // The button around it already has the label.
          accessible={false}
          aria-hidden
          style={{ width: "100%", height: "100%" }}
          onLoad={(event) => {
            setShown(true);
            onLoad?.(event.source);
          }}
          onError={() => {
            setShown(false);
            settle("missing");
            onError?.();
          }}
        />
        <PictureEdge radius={radius} />
        {cover}
      </Pressable>
      {children}
    </View>
  );
}
