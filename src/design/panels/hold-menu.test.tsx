/*
 * Covers the order in which a pressed row closes the menu and acts, and the anchor that a press
 * without a position gets. The first test renders the menu under a small stateful caller, the
 * second calls `readPress` with a made-up event.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useState } from "react";

import { HoldMenu, readPress, type HoldMenuRow } from "./hold-menu";

// The leaving animation and the delayed action then wait until a test advances the clock.
beforeEach(() => jest.useFakeTimers());

test("a row closes the menu before it acts, unless it keeps it open", () => {
  const happened: string[] = [];
  const row = (label: string, keepOpen?: boolean): HoldMenuRow => ({
    key: label,
    label,
    icon: "folder",
    keepOpen,
    onPress: () => happened.push(label),
  });
  function Screen() {
    const [anchor, setAnchor] = useState<{ x: number; y: number } | null>({ x: 100, y: 100 });
    const close = () => {
      happened.push("closed");
      setAnchor(null);
    };
    return <HoldMenu anchor={anchor} rows={[row("Move", true), row("Delete")]} onClose={close} />;
  }
  render(<Screen />);

  fireEvent.press(screen.getByRole("button", { name: "Move" }));
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  // "Move" keeps the menu open and acts at once; "Delete" has so far only closed it, its own
  // action is still pending.
  expect(happened).toEqual(["Move", "closed"]);
  act(() => jest.advanceTimersByTime(1000));
  expect(happened).toEqual(["Move", "closed", "Delete"]);
  expect(screen.queryByRole("button")).toBeNull();
});

test.each([
  { name: "a screen reader on a phone", press: {} },
  { name: "a key in a browser", press: { pageX: 0, pageY: 0 } },
])("the menu of what $name pressed hangs at its middle", ({ press }) => {
  // The middle is 10 + 300 / 2 = 160 across and 100 + 60 / 2 = 130 down.
  const target = { getBoundingClientRect: () => ({ x: 10, y: 100, width: 300, height: 60 }) };
  expect(readPress({ nativeEvent: press, target } as never)).toEqual({ x: 160, y: 130 });
});
