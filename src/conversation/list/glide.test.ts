import type { LegendListRef } from "@legendapp/list/react-native";

import { currentPlace, endPlace } from "./glide";

test.each([
  { name: "fits on the screen", contentLength: 490, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled to its end", contentLength: 2000, distanceFromEnd: 0, toGo: 0 },
  { name: "is scrolled up", contentLength: 2000, distanceFromEnd: 300, toGo: 300 },
])("the way to the end of a list that $name", ({ toGo, ...state }) => {
  const list = { getState: () => ({ ...state, scrollLength: 915 }) } as unknown as LegendListRef;
  expect(endPlace(list) - currentPlace(list)).toBe(toGo);
});
