/*
 * Checks which picked photos are uploaded unchanged, which become a JPEG and which are refused.
 * File sizes come from a map by uri and the conversion is a mock that returns "new.jpg", so no
 * real image is read.
 */
import { normalisePickedImage, type PickedImage } from "./accepted-files";

const MEGABYTE = 1024 * 1024;
/**
 * Jest moves `jest.mock` above the imports and lets its factories use outer variables only if
 * their names start with "mock".
 */
const mockSizes = new Map<string, number>();
const mockReencode = jest.fn();

jest.mock("@/platform/media/upload-file", () => ({ fileSize: async (uri: string) => mockSizes.get(uri) }));
jest.mock("@/platform/media/reencode-image", () => ({
  reencodeImage: async (...given: unknown[]) => {
    mockReencode(...given);
    return "new.jpg";
  },
}));

const pick = (image: Partial<PickedImage>, size: number): PickedImage => {
  mockSizes.set("picked", size);
  return { uri: "picked", fileName: "photo.png", mimeType: "image/png", ...image };
};

beforeEach(() => {
  mockReencode.mockClear();
  mockSizes.clear();
  // By default the converted photo is small enough; a test for the opposite overwrites this.
  mockSizes.set("new.jpg", MEGABYTE);
});

test("a photo of an accepted type within the limit stays as it is", async () => {
  // Exactly 10 MB is still within the limit, and 9000 pixels alone don't cause a conversion.
  const photo = pick({ width: 9000, height: 9000 }, 10 * MEGABYTE);
  expect(await normalisePickedImage(photo)).toBe(photo);
  expect(mockReencode).not.toHaveBeenCalled();
});

// Only the longer side is given: 4000 × 3000 gets a width of 2048, 3024 × 4032 a height of 2048.
// Without dimensions both count as 0, so no size is passed. "IMG_7" has no extension to replace
// and keeps its name.
test.each([
  {
    name: "one byte over the limit",
    photo: { fileName: "photo.final.PNG", width: 4000, height: 3000 },
    size: 10 * MEGABYTE + 1,
    resized: { width: 2048 },
    fileName: "photo.final.jpg",
  },
  {
    name: "an upright photo in HEIC",
    photo: { fileName: "IMG_7", mimeType: "image/HEIC", width: 3024, height: 4032 },
    size: 1,
    resized: { height: 2048 },
    fileName: "IMG_7",
  },
  {
    name: "a HEIC known only by its name, of unknown size",
    photo: { fileName: "IMG_7.HEIF", mimeType: "" },
    size: 1,
    resized: undefined,
    fileName: "IMG_7.jpg",
  },
])("$name is uploaded as JPEG", async ({ photo, size, resized, fileName }) => {
  expect(await normalisePickedImage(pick(photo, size))).toEqual({ fileName, mimeType: "image/jpeg", uri: "new.jpg" });
  expect(mockReencode).toHaveBeenCalledWith("picked", resized);
});

test("a photo that is too large as JPEG too is refused", async () => {
  mockSizes.set("new.jpg", 10 * MEGABYTE + 1);
  await expect(normalisePickedImage(pick({ mimeType: "image/heic" }, 1))).rejects.toThrow(
    "Images over 10 MB can't be uploaded.",
  );
});

// Without a dot the whole name counts as the extension, hence ".scan". An empty name has none, so
// the message gives the MIME type instead.
test.each([
  ["anim.gif", '"anim.gif" cannot be uploaded. Files with .gif extension are not supported.'],
  ["scan", '"scan" cannot be uploaded. Files with .scan extension are not supported.'],
  ["", '"" cannot be uploaded. File type "image/gif" is not supported.'],
])("a type that is not accepted is refused: %p", async (fileName, text) => {
  await expect(normalisePickedImage(pick({ fileName, mimeType: "image/gif" }, 1))).rejects.toThrow(text);
});
