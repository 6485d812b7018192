import { snapSheet } from "./snap-sheet";

test.each([
  { name: "returns after a short drag", offset: 60, velocity: 0, rest: 0 },
  { name: "closes after a long one", offset: 200, velocity: 0, rest: "closed" },
  { name: "closes on a flick", offset: 30, velocity: 1200, rest: "closed" },
  { name: "stays when it is flicked back up", offset: 200, velocity: -900, rest: 0 },
  { name: "goes on up", offset: -250, velocity: 0, rest: -400 },
  { name: "comes down again from there", offset: -150, velocity: 0, rest: 0 },
])("$name", ({ offset, velocity, rest }) => {
  expect(snapSheet({ offset, velocity, height: 400, pullUpRange: 400 })).toBe(rest);
});
