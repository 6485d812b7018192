import type { StreamDelta } from "@/api/records";

import type { ImagePart, MessagePart } from "./message-part";
import { parseJson } from "./parse-json";

type Size = Required<Pick<ImagePart, "width" | "height">>;

type GeneratedImages = {
  formattedImages?: unknown;
};

const isSizedImage = (image: Partial<ImagePart> | null): image is ImagePart & Size =>
  typeof image?.url === "string" && typeof image.width === "number" && typeof image.height === "number";

/** The sizes of an answer's generated images. They arrive in a tool's result, the images themselves in the text. */
export class ImageSizes {
  private readonly sizes = new Map<string, Size>();
  private sized = new WeakMap<ImagePart, ImagePart>();

  /** Reads the sizes from the result of the image tool. */
  read(toolResult: string): void {
    const images = (parseJson(toolResult) as GeneratedImages | null | undefined)?.formattedImages;
    for (const image of Array.isArray(images) ? images : []) {
      if (isSizedImage(image)) this.sizes.set(image.url, { width: image.width, height: image.height });
    }
    this.sized = new WeakMap();
  }

  /** Adds the sizes to the images. An image whose size hasn't changed stays the same object. */
  apply(parts: MessagePart[]): MessagePart[] {
    return this.sizes.size > 0 ? parts.map((part) => (part.type === "image" ? this.withSize(part) : part)) : parts;
  }

  private withSize(image: ImagePart): ImagePart {
    const size = this.sizes.get(image.url);
    if (!size) return image;
    const sized = this.sized.get(image) ?? { ...image, ...size };
    this.sized.set(image, sized);
    return sized;
  }
}

/** The aspect ratio that a call of a generation tool asks for, such as "16:9". */
export function toolCallAspectRatio(delta: StreamDelta): string | undefined {
  if (delta.type !== "toolCall") return undefined;
  const request = parseJson(delta.toolCall?.arguments ?? "") as { aspectRatio?: unknown } | null | undefined;
  return typeof request?.aspectRatio === "string" ? request.aspectRatio : undefined;
}
