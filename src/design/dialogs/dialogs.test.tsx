import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Modal } from "react-native";

import { AppearanceRow } from "./appearance-row";
import { ConfirmDialog } from "./confirm-dialog";
import { PromptDialog } from "./prompt-dialog";

beforeEach(() => jest.useFakeTimers());

const settle = () => act(() => jest.advanceTimersByTime(1000));
const goBack = () => fireEvent(screen.UNSAFE_getByType(Modal), "requestClose");

test("a confirmation leaves it to the caller when it goes", () => {
  const onConfirm = jest.fn();
  const onCancel = jest.fn();
  const dialog = (visible: boolean) => (
    <ConfirmDialog {...{ visible, onConfirm, onCancel }} title="Delete chat?" confirmLabel="Delete" />
  );
  const { rerender } = render(dialog(true));
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  goBack();
  expect(onConfirm).toHaveBeenCalledTimes(1);
  expect(onCancel).toHaveBeenCalledTimes(1);
  settle();
  expect(screen.getByText("Delete chat?")).toBeOnTheScreen();
  rerender(dialog(false));
  fireEvent.press(screen.getByRole("button", { name: "Delete" }));
  expect(onConfirm).toHaveBeenCalledTimes(1);
  settle();
  expect(screen.queryByText("Delete chat?")).toBeNull();
});

test("a prompt keeps what is typed when the value changes under it, and starts afresh next time", () => {
  const onConfirm = jest.fn();
  const dialog = (visible: boolean, initialValue: string) => (
    <PromptDialog
      {...{ visible, initialValue, onConfirm }}
      title="Rename chat"
      confirmLabel="Rename"
      onCancel={jest.fn()}
    />
  );
  const field = () => screen.getByLabelText("Rename chat");
  const { rerender } = render(dialog(true, "Tides"));
  expect(field()).toHaveProp("value", "Tides");
  fireEvent.changeText(field(), "  The  moon ");
  rerender(dialog(true, "Tides and the moon"));
  fireEvent.press(screen.getByRole("button", { name: "Rename" }));
  expect(onConfirm).toHaveBeenCalledWith("The  moon");

  rerender(dialog(false, "Tides and the moon"));
  rerender(dialog(true, "Tides and the moon"));
  expect(field()).toHaveProp("value", "Tides and the moon");
});

test("choosing the appearance that is set changes nothing", () => {
  const onChange = jest.fn();
  render(<AppearanceRow value="light" onChange={onChange} />);
  const choose = (name: string) => {
    fireEvent.press(screen.getByRole("button", { name: "Appearance, Light" }));
    fireEvent.press(screen.getByRole("radio", { name }));
    settle();
  };
  choose("Light");
  expect(onChange).not.toHaveBeenCalled();
  choose("Dark");
  expect(onChange.mock.calls).toEqual([["dark"]]);
  expect(screen.queryByRole("radio")).toBeNull();
});
