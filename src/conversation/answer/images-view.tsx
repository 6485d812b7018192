/*
 * Draws a run of consecutive message parts as one block of image attachments, leaving out parts of
 * another type.
 */
import { View } from "react-native";

import type { ChatImage } from "@/answer-content/images/chat-image";
import { ImageAttachments } from "@/answer-content/images/image-attachments";

import type { PartViewProps } from "./part-view";

export function ImagesView({ parts, from, to }: PartViewProps) {
  const images = parts.slice(from, to).flatMap((part, place): ChatImage[] => {
    if (part.type !== "image") return [];
    const { url, alt, width, height } = part;
    // Counts from the start of the message, so a repeated url gets distinct ids: with `from` 3,
    // the second part's id starts with 4.
    return [{ id: `${from + place}-${url}`, url, fileName: alt, width, height }];
  });
  return (
    <View className="my-2">
      <ImageAttachments images={images} />
    </View>
  );
}
