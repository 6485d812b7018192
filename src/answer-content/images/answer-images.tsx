import type { ImageLoadEventData } from "expo-image";
import { useState } from "react";
import { View } from "react-native";

import { localPreviewFor } from "@/chat/staged/attachment-store";

import { useColumnWidth } from "../chat-column";
import { MediaActions } from "../media-actions";
import { MediaShimmer } from "../media-shimmer";
import { MAX_IMAGE_WIDTH } from "../media-size";
import { imageFileOf, tileSource, type ChatImage } from "./chat-image";
import { IMAGE_GAP, imageRows, IMAGES_PER_ROW } from "./image-rows";
import { ImageTile, type ImageListProps } from "./image-tile";

const RADIUS = 16;
/** Smaller pictures have no room for buttons. */
const LEAST_WITH_ACTIONS = { width: 120, height: 80 };

/** The aspects, width by height, of all pictures that were on screen, by their sources: they come back in shape. */
const seenAspects = new Map<string, number>();

function knownAspects(images: readonly ChatImage[]): Record<string, number | undefined> {
  return Object.fromEntries(
    images.map((image) => {
      const source = tileSource(image);
      return [source, seenAspects.get(source) ?? localPreviewFor(image.id)?.ratio];
    }),
  );
}

const expectedAspect = ({ width, height }: ChatImage) => (width && height ? width / height : 1);

/** The pictures of an answer, side by side in pairs. */
export function AnswerImages({ images, onOpen }: ImageListProps) {
  const width = Math.min(useColumnWidth(), MAX_IMAGE_WIDTH);
  /** What became of each source; nothing while it is on its way. */
  const [arrivals, setArrivals] = useState<Readonly<Record<string, number | "failed" | undefined>>>(() =>
    knownAspects(images),
  );

  const aspectOf = (image: ChatImage) => {
    const source = tileSource(image);
    const arrival = arrivals[source];
    return typeof arrival === "number" ? arrival : (seenAspects.get(source) ?? expectedAspect(image));
  };
  const settle = (source: string, arrival: number | "failed") =>
    setArrivals((before) => (typeof before[source] === "number" ? before : { ...before, [source]: arrival }));

  function learn(image: ChatImage, { width, height }: ImageLoadEventData["source"]) {
    const source = tileSource(image);
    // A drawing may have no size of its own.
    const aspect = width && height ? width / height : aspectOf(image);
    seenAspects.set(source, aspect);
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
            const arrival = arrivals[source];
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
