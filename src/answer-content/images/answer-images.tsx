/*
 * Lays out the pictures of an answer in rows and tracks how each one loads. The aspect of every
 * picture, loaded or expected, goes into imageRows, whose sizes are then matched back to the
 * pictures by position. A load or an error changes the state kept by source, and that state
 * decides the shape, the shimmer and the buttons. Loaded aspects are also remembered outside the
 * component, so that a later mount starts with them.
 */
import type { ImageLoadEventData } from "expo-image";
import { useState } from "react";
import { View } from "react-native";

import { ownValue } from "@/utils/own-value";

import { useColumnWidth } from "../chat-column";
import { MediaActions } from "../media-actions";
import { MAX_IMAGE_WIDTH } from "../media-size";
import { MediaShimmer } from "../media-skeleton";
import { expectedAspect, imageFileOf, knownAspect, rememberAspect, tileSource, type ChatImage } from "./chat-image";
import { IMAGE_GAP, imageRows, IMAGES_PER_ROW } from "./image-rows";
import { ImageTile, type ImageListProps } from "./image-tile";

const RADIUS = 16;
/** Smaller pictures have no room for buttons. */
const MIN_SIZE_FOR_ACTIONS = { width: 120, height: 80 };

/** By source: the aspect of its loaded picture, width by height, or "failed". Undefined while it loads. */
type LoadStates = Readonly<Record<string, number | "failed" | undefined>>;

/** The pictures of an answer, two in a row. */
export function AnswerImages({ images, onOpen }: ImageListProps) {
  const width = Math.min(useColumnWidth(), MAX_IMAGE_WIDTH);
  // A picture whose aspect is already known starts as loaded: it has its shape and its buttons at
  // once, and no shimmer. The others start as undefined.
  const [loadStates, setLoadStates] = useState<LoadStates>(() =>
    Object.fromEntries(images.map((image) => [tileSource(image), knownAspect(image)])),
  );

  // A failed picture falls back to the expected aspect, which includes a remembered one, so a
  // failure after a load does not lose the shape.
  const aspectOf = (image: ChatImage) => {
    const loadState = ownValue(loadStates, tileSource(image));
    return typeof loadState === "number" ? loadState : expectedAspect(image);
  };
  // Compares the types, not the values: a second number leaves the state as it is, so a picture
  // that starts with a known aspect of 1.5 does not shift its row when the load reports 1.33. A
  // change between a number and "failed" does get through.
  const setLoadState = (source: string, loadState: number | "failed") =>
    setLoadStates((before) =>
      typeof ownValue(before, source) === typeof loadState ? before : { ...before, [source]: loadState },
    );

  function handleLoad(image: ChatImage, { width, height }: ImageLoadEventData["source"]) {
    const source = tileSource(image);
    // An SVG may have no size of its own.
    const aspect = width && height ? width / height : aspectOf(image);
    // Stored even where setLoadState keeps the older number, so the newest aspect counts from the
    // next mount on.
    rememberAspect(source, aspect);
    setLoadState(source, aspect);
  }

  return (
    <View style={{ gap: IMAGE_GAP }}>
      {imageRows(images.map(aspectOf), width).map((sizes, row) => (
        <View key={row} className="flex-row" style={{ gap: IMAGE_GAP }}>
          {sizes.map((size, column) => {
            // Holds because imageRows keeps the order and fills each row but the last: row 1,
            // column 0 is picture 2.
            const index = row * IMAGES_PER_ROW + column;
            const image = images[index]!;
            const source = tileSource(image);
            const loadState = ownValue(loadStates, source);
            // Two very wide pictures in a width of 361 are 177.5 by 59.17 each, too low for the
            // buttons.
            const hasRoom = size.width >= MIN_SIZE_FOR_ACTIONS.width && size.height >= MIN_SIZE_FOR_ACTIONS.height;
            return (
              <ImageTile
                key={image.id}
                image={image}
                size={size}
                radius={RADIUS}
                onPress={() => onOpen(index)}
                onLoad={(loaded) => handleLoad(image, loaded)}
                onError={() => setLoadState(source, "failed")}
                cover={<MediaShimmer isLoading={loadState === undefined} />}
              >
                {typeof loadState === "number" && hasRoom && <MediaActions file={imageFileOf(image)} kind="image" />}
              </ImageTile>
            );
          })}
        </View>
      ))}
    </View>
  );
}
