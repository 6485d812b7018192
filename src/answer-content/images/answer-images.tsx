import { ownValue } from "@/utils/own-value";

import type { ImageLoadEventData } from "expo-image";
import { useState } from "react";
import { View } from "react-native";

import { useColumnWidth } from "../chat-column";
import { MediaActions } from "../media-actions";
import { MAX_IMAGE_WIDTH } from "../media-size";
import { MediaShimmer } from "../media-skeleton";
import { expectedAspect, imageFileOf, rememberAspect, seenAspect, tileSource, type ChatImage } from "./chat-image";
import { IMAGE_GAP, imageRows, IMAGES_PER_ROW } from "./image-rows";
import { ImageTile, type ImageListProps } from "./image-tile";

const RADIUS = 16;
/** Smaller pictures have no room for buttons. */
const LEAST_WITH_ACTIONS = { width: 120, height: 80 };

/** What became of a source: the shape of its picture, width by height, or nothing while it is on its way. */
type Arrivals = Readonly<Record<string, number | "failed" | undefined>>;

/** The pictures of an answer, side by side in pairs. */
export function AnswerImages({ images, onOpen }: ImageListProps) {
  const width = Math.min(useColumnWidth(), MAX_IMAGE_WIDTH);
  const [arrivals, setArrivals] = useState<Arrivals>(() =>
    Object.fromEntries(images.map((image) => [tileSource(image), seenAspect(image)])),
  );

  const aspectOf = (image: ChatImage) => {
    const arrival = ownValue(arrivals, tileSource(image));
    return typeof arrival === "number" ? arrival : expectedAspect(image);
  };
  const settle = (source: string, arrival: number | "failed") =>
    setArrivals((before) =>
      typeof ownValue(before, source) === typeof arrival ? before : { ...before, [source]: arrival },
    );

  function learn(image: ChatImage, { width, height }: ImageLoadEventData["source"]) {
    const source = tileSource(image);
    // A drawing may have no size of its own.
    const aspect = width && height ? width / height : aspectOf(image);
    rememberAspect(source, aspect);
    settle(source, aspect);
  }

  return (
    <View style={{ gap: IMAGE_GAP }}>
      {imageRows(images.map(aspectOf), width).map((sizes, row) => (
        <View key={row} className="flex-row" style={{ gap: IMAGE_GAP }}>
          {sizes.map((size, column) => {
            const index = row * IMAGES_PER_ROW + column;
            const image = images[index]!;
            const source = tileSource(image);
            const arrival = ownValue(arrivals, source);
            const hasRoom = size.width >= LEAST_WITH_ACTIONS.width && size.height >= LEAST_WITH_ACTIONS.height;
            return (
              <ImageTile
                key={image.id}
                image={image}
                size={size}
                radius={RADIUS}
                onPress={() => onOpen(index)}
                onLoad={(loaded) => learn(image, loaded)}
                onError={() => settle(source, "failed")}
                cover={arrival === undefined && <MediaShimmer />}
              >
                {typeof arrival === "number" && hasRoom && <MediaActions file={imageFileOf(image)} kind="image" />}
              </ImageTile>
            );
          })}
        </View>
      ))}
    </View>
  );
}
