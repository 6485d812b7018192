/*
 * Shows the pictures of one message and owns the state of the viewer over them. Depending on the
 * variant, they are laid out by AnswerImages or as small square tiles; both report a press as an
 * index into the same array. That index opens ImageViewer, which resets it to undefined when it
 * closes.
 */
import X from "lucide-react-native/icons/x";
import { useState } from "react";
import { View } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { cn } from "@/design/text/cn";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";

import { AnswerImages } from "./answer-images";
import type { ChatImage } from "./chat-image";
import { IMAGE_GAP } from "./image-rows";
import { ImageTile, type ImageListProps } from "./image-tile";
import { ImageViewer } from "./image-viewer";

/**
 * `onRemove` is passed on for "sent" alone; with "message" it has no effect.
 */
export type ImageAttachmentsProps = {
  images: readonly ChatImage[];
  /** The pictures of an answer, or the photos that were sent with a prompt. */
  variant?: "message" | "sent";
  /** Adds a remove button to each sent photo. */
  onRemove?: (id: string) => void;
};

/** The pictures of one message; each opens in the viewer. */
export function ImageAttachments({ images, variant = "message", onRemove }: ImageAttachmentsProps) {
  // Undefined means closed. The first picture has index 0, so a check for a falsy value would not
  // open it.
  const [openIndex, setOpenIndex] = useState<number>();
  // Stands after the hook, because hooks must run in the same order on each render, also when the
  // list becomes empty or fills again.
  if (images.length === 0) return null;
  return (
    <>
      {variant === "sent" ? (
        <SentImages images={images} onOpen={setOpenIndex} onRemove={onRemove} />
      ) : (
        <AnswerImages images={images} onOpen={setOpenIndex} />
      )}
      <ImageViewer images={images} index={openIndex} onClose={() => setOpenIndex(undefined)} />
    </>
  );
}

/**
 * A fixed square, unlike the pictures of an answer: these tiles need no aspect and do not change
 * size when a photo loads.
 */
const SENT_SIZE = { width: COMPOSER.thumbSize, height: COMPOSER.thumbSize };

/**
 * `onRemove` decides the alignment as well: without it the photos move to the end of the row, with
 * it they begin at the start. The remove button is a child of the tile and lies outside its
 * pressable area, so pressing it does not open the viewer. It passes the id, while opening passes
 * the index.
 */
function SentImages({ images, onOpen, onRemove }: ImageListProps & Pick<ImageAttachmentsProps, "onRemove">) {
  const t = useText();
  return (
    <View className={cn("flex-row flex-wrap", !onRemove && "justify-end")} style={{ gap: IMAGE_GAP }}>
      {images.map((image, index) => (
        // A photo keeps its place when its upload gives it another id.
        <ImageTile
          key={index}
          image={image}
          size={SENT_SIZE}
          radius={COMPOSER.thumbRadius}
          onPress={() => onOpen(index)}
        >
          {onRemove && (
            <IconButton
              icon={X}
              label={t("attachments.strip.remove", { fileName: image.fileName ?? "" })}
              variant="shade"
              size="xs"
              hitSlop={10}
              className="absolute top-1.5 right-1.5"
              onPress={() => onRemove(image.id)}
            />
          )}
        </ImageTile>
      ))}
    </View>
  );
}
