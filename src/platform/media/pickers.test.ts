import { withWrittenType } from "./pickers";

test.each([
  { name: "tide.webp", mimeType: "image/webp", uri: "file:///1.webp", told: "tide.jpg image/jpeg" },
  { name: "tide.webp", mimeType: "image/webp", uri: "blob:1", told: "tide.webp image/webp" },
  { name: "tide.png", mimeType: "image/png", uri: "file:///1.png", told: "tide.png image/png" },
])("$name that is compressed at $uri becomes $told", ({ told, ...photo }) => {
  const { name, mimeType } = withWrittenType({ ...photo, size: 0, width: 3, height: 2 });
  expect(`${name} ${mimeType}`).toBe(told);
});
