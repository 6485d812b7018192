/*
 * Renders ImageAttachments and fires the native events by hand, to check when a picture offers its
 * save button and how the viewer opens and closes.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Modal } from "react-native";

import { ImageAttachments } from "./image-attachments";

const images = ["a", "b", "c"].map((id) => ({ id, url: `https://a.example/${id}.png`, fileName: `${id}.png` }));
const tile = (name: string) => screen.getByLabelText(`Open ${name}.png`);
/**
 * The load and error events have to reach the native picture itself, which is the host view inside
 * the tile that has an onError prop.
 */
const picture = (name: string) =>
  tile(name).findAll((view) => typeof view.type === "string" && "onError" in view.props)[0]!;
/**
 * Counts the save buttons of all tiles, as only loaded pictures have one.
 */
const saves = () => screen.queryAllByLabelText("Save to photos").length;

beforeEach(() => jest.useFakeTimers());

test("a picture can be saved once it is there, and a broken one never", () => {
  render(<ImageAttachments images={images} />);
  expect(saves()).toBe(0);
  fireEvent(picture("a"), "load", { nativeEvent: { source: { width: 400, height: 300 } } });
  fireEvent(picture("b"), "error", { nativeEvent: { error: "404" } });
  expect(saves()).toBe(1);

  // It comes back in its shape at once, whether or not it can still be loaded.
  screen.unmount();
  // The aspect of "a" outlives the unmount in a module-level map, so its button is there before
  // any load event. "b" failed and left nothing behind.
  render(<ImageAttachments images={images} />);
  expect(saves()).toBe(1);
  fireEvent(picture("a"), "error", { nativeEvent: { error: "403" } });
  expect(saves()).toBe(0);
});

test("opens at the pressed picture and closes with back", () => {
  render(<ImageAttachments images={images} variant="sent" />);
  fireEvent.press(tile("c"));
  expect(screen.getByText("3 of 3")).toBeOnTheScreen();
  fireEvent(screen.UNSAFE_getByType(Modal), "requestClose");
  // Closing plays a fade first, so the viewer is gone only after the fake timers have moved past
  // it.
  act(() => jest.advanceTimersByTime(1000));
  expect(screen.queryByText("3 of 3")).toBeNull();
});
