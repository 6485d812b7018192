/** Converts a local image to a JPEG, resized to `size` in its proportions, and returns the new file. */
export async function reencodeImage(uri: string, size?: { width: number } | { height: number }): Promise<string> {
  const { ImageManipulator, SaveFormat } = await import("expo-image-manipulator");
  const context = ImageManipulator.manipulate(uri);
  if (size) context.resize(size);
  const image = await context.renderAsync();
  try {
    return (await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.8 })).uri;
  } finally {
    image.release();
    context.release();
  }
}
