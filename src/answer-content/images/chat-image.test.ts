/*
 * Checks the name and the source that imageFileOf gives a picture for saving.
 */
import { imageFileOf } from "./chat-image";

const SITE = "https://files.example";

// The file name comes before the address, but either counts only with a picture's extension:
// "report" has none, so "img.jpeg" wins. With neither, the id is used with ".jpg".
test.each([
  ["its file name", { fileName: "cat.webp", url: `${SITE}/1.png` }, "cat.webp"],
  ["its file name, made safe", { fileName: "photo 1.HEIC", url: SITE }, "photo_1.HEIC"],
  ["a file name in other letters", { fileName: "été.png", url: SITE }, "_t_.png"],
  ["its address", { url: `${SITE}/files/My%20Photo.PNG?sig=a/b.gif` }, "My_Photo.PNG"],
  ["its address, where the file name is none", { fileName: "report", url: `${SITE}/img.jpeg` }, "img.jpeg"],
  ["an address with a broken escape", { url: `${SITE}/100%.png` }, "100_.png"],
  ["its id", { url: `${SITE}/render?x=1` }, "zephal-7.jpg"],
  ["its local file", { uri: "file:///cache/a.jpg" }, "a.jpg"],
])("an image is saved under %s", (_from, image, name) => expect(imageFileOf({ id: "7", ...image }).name).toBe(name));

test("no name is too long for a file system", () => {
  // Neither the address nor the id ends with a picture's extension, so the name is built from an
  // id of over 400 characters.
  const url = `${SITE}/render?signature=${"x".repeat(400)}`;
  const { name, source } = imageFileOf({ id: `0-${url}`, url });
  expect(name).toMatch(/^zephal-0-https.{0,100}\.jpg$/);
  expect(name.length).toBeLessThan(120);
  // Shortening concerns the name alone; the source stays whole, or it could not be loaded.
  expect(source).toBe(url);
});
