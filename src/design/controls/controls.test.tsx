/*
 * Checks the button, the chip and the text field through what assistive technology gets from them:
 * role, name, state and live region.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";

import { useChatPreferences } from "@/utils/chat-preferences";

import { Button } from "./button";
import { Chip } from "./chip";
import { TextField } from "./text-field";

test("a button that is loading says so and can't be pressed", () => {
  const onPress = jest.fn();
  render(<Button label="Save" isLoading onPress={onPress} />);
  // getByRole throws when nothing matches, so this query already checks the name and both states.
  const button = screen.getByRole("button", { name: "Save", busy: true, disabled: true });
  fireEvent.press(button);
  expect(onPress).not.toHaveBeenCalled();
});

test("a chip works with haptics switched off", () => {
  useChatPreferences.getState().setHaptics(false);
  const onPress = jest.fn();
  render(<Chip label="Fast" isSelected onPress={onPress} />);
  // The chip sets no label of its own, so its name comes from the text inside it.
  fireEvent.press(screen.getByRole("button", { name: "Fast", selected: true }));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test("a field is named by its label and announces its error", () => {
  const { rerender } = render(<TextField label="Email" />);
  expect(screen.getByLabelText("Email")).toBeOnTheScreen();
  // Rendering again keeps the field mounted, so the error appears on a field already in use, as
  // after a failed check.
  rerender(<TextField label="Email" error="Enter a valid email address." />);
  expect(screen.getByText("Enter a valid email address.")).toHaveProp("accessibilityLiveRegion", "polite");
});
