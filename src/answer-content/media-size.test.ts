/*
 * Checks how aspect texts are read, and how wide the chat column and its media become in narrow
 * and wide windows.
 */
import { chatColumn, mediaWidth, parseAspectRatio } from "./media-size";

test.each([
  ["16:9", 16 / 9],
  ["9:16", 0.5625],
  ["4:3:2", 4 / 3],
  ["", undefined],
  ["16", undefined],
  ["0:9", undefined],
  ["16:0", undefined],
  ["a:b", undefined],
  [undefined, undefined],
])("the aspect %s", (text, aspect) => expect(parseAspectRatio(text)).toBe(aspect));

test.each([
  { window: 393, left: 0, width: 393 },
  { window: 1024, left: 128, width: 768 },
])("the column in a window of $window", ({ window, ...column }) => expect(chatColumn(window)).toEqual(column));

// The rows differ in which limit wins. At 393 the square image is held by its height, 360 * 1, not
// by the column's 361; at 1024 the widest image stops at 420 and the video at 360 * 16 / 9 = 640.
test.each([
  { window: 393, kind: "image", aspect: 1, width: 360 },
  { window: 360, kind: "image", aspect: 1, width: 328 },
  { window: 1024, kind: "image", aspect: 1 / 2, width: 180 },
  { window: 1024, kind: "image", aspect: 3, width: 420 },
  { window: 393, kind: "video", aspect: 16 / 9, width: 361 },
  { window: 1024, kind: "video", aspect: 16 / 9, width: 640 },
] as const)("a $kind of aspect $aspect in a window of $window", ({ window, aspect, kind, width }) =>
  expect(mediaWidth(window, aspect, kind)).toBe(width),
);
