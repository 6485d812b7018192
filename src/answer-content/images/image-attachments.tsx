import { useState } from "react";
import { View } from "react-native";

import { COMPOSER } from "@/chat/composer/composer-sizes";

import { AnswerImages } from "./answer-images";
import type { ChatImage } from "./chat-image";
import { IMAGE_GAP } from "./image-rows";
import { ImageTile, type ImageListProps } from "./image-tile";
import { ImageViewer } from "./image-viewer";

export type ImageAttachmentsProps = {
  images: readonly ChatImage[];
  /** The pictures of an answer, or the photos that were sent with a prompt. */
  variant?: "message" | "sent";
};

/** The pictures of one message; each opens in the viewer. */
export function ImageAttachments({ images, variant = "message" }: ImageAttachmentsProps) {
  const [openIndex, setOpenIndex] = useState<number>();
  if (images.length === 0) return null;
  const ImageList = variant === "sent" ? SentImages : AnswerImages;
  return (
    <>
      <ImageList images={images} onOpen={setOpenIndex} />
      <ImageViewer images={images} index={openIndex} onClose={() => setOpenIndex(undefined)} />
    </>
  );
}

const SENT_SIZE = { width: COMPOSER.thumbSize, height: COMPOSER.thumbSize };

function SentImages({ images, onOpen }: ImageListProps) {
  return (
    <View className="flex-row flex-wrap justify-end" style={{ gap: IMAGE_GAP }}>
      {images.map((image, index) => (
        // A photo keeps its place when its upload gives it another id.
        <ImageTile
          key={index}
          image={image}
          size={SENT_SIZE}
          radius={COMPOSER.thumbRadius}
          onPress={() => onOpen(index)}
        />
      ))}
    </View>
  );
}
