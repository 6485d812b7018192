import { drawerWidthIn, opensOnRelease } from "./drawer-motion";

test.each([
  { name: "a flick opens", by: 20, at: 300, wasOpen: false, opens: true },
  { name: "the same way, too slow, goes back", by: 20, at: 200, wasOpen: false, opens: false },
  { name: "a long way without speed opens", by: 40, at: 0, wasOpen: false, opens: true },
  { name: "a long way back without speed closes", by: -40, at: 0, wasOpen: true, opens: false },
  { name: "the last movement counts after a long way", by: -100, at: 10, wasOpen: true, opens: true },
  { name: "a twitch is no flick", by: -4, at: -900, wasOpen: true, opens: true },
])("$name", ({ by, at, wasOpen, opens }) => {
  expect(opensOnRelease({ translationX: by, velocityX: at }, wasOpen)).toBe(opens);
});

test("the open drawer leaves a strip of the window free, a wide one more", () => {
  expect([400, 416, 500].map(drawerWidthIn)).toEqual([344, 360, 360]);
});
