import { readTextMedia } from "./text-media";

jest.mock("@/platform/settings", () => ({
  ...jest.requireActual<object>("@/platform/settings"),
  VEXOR_BASE_URL: "https://api.own.test/vexor",
  ZEPHAL_WEB_BASE_URL: "https://own.test",
  MEDIA_HOSTS: ["media.test"],
}));

test.each([
  ["https://own.test/a.png?size=2", "https://own.test/a.png?size=2"],
  [" HTTPS://API.own.test:443/a.png", "https://api.own.test/a.png"],
  ["https://media.test/a b.mp4#t=1", "https://media.test/a%20b.mp4"],
  ["https://own.test\\@evil.test/a", "https://own.test/@evil.test/a"],
  ["https://own.test?@evil.test/a", "https://own.test/?@evil.test/a"],
])("%j loads by itself, as %s", (address, url) =>
  expect(readTextMedia(address)).toMatchObject({ url, isTrusted: true }),
);

test.each([
  ["https://evil.test/own.test/a.png", "evil.test"],
  ["https://own.test@evil.test/a.png", "evil.test"],
  ["https://own.test:443@evil.test/a.png", "evil.test"],
  ["https:\\\\evil.test\\own.test", "evil.test"],
  ["https:evil.test/a.png", "evil.test"],
  ["https://own.test.evil.test/a.png", "own.test.evil.test"],
  ["https://secret.own.test/a.png", "secret.own.test"],
  ["https://own.test./a.png", "own.test."],
  ["https://own%2eevil.test/a.png", "own.evil.test"],
  ["http://own.test/a.png", "own.test"],
])("%j waits for a tap, at %s", (address, host) => {
  const media = readTextMedia(address);
  expect(media).toMatchObject({ host, isTrusted: false });
  expect(media!.url.split("/")[2]).toBe(host);
});

test.each(["//evil.test/a.png", "/a.png", "data:image/png;base64,AA", "file:///a.png", "https://", ""])(
  "%j is no picture on the web",
  (address) => expect(readTextMedia(address)).toBeUndefined(),
);
