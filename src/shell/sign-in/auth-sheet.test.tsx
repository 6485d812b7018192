/*
 * Drives the whole sheet as a user would, by labels and buttons, with the session replaced by
 * mocks and time under the test's control. A small parent holds the mode, because the sheet only
 * asks for a change of it. The helpers type, press and let time pass; the latter two also wait for
 * the state updates that follow.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useState } from "react";

import { UserFacingError } from "@/api/errors";

import type { AuthMode } from "./auth-rules";
import { AuthSheet } from "./auth-sheet";

/**
 * Jest moves the mock call below above the imports and lets its factory refer to outer variables
 * only if their names start with "mock". The object is read when useAuth is called, by which time
 * it exists.
 */
const mockSession = { signIn: jest.fn(), signUp: jest.fn(), sendPasswordReset: jest.fn() };
jest.mock("@/api/session", () => ({ useAuth: () => mockSession }));

function Sheet({ first = "signIn" }: { first?: AuthMode }) {
  const [mode, setMode] = useState(first);
  return <AuthSheet mode={mode} onModeChange={setMode} />;
}

const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
/**
 * The async act lets promises settle, so what the form does after awaiting the session is on
 * screen when this returns.
 */
const press = (name: string | RegExp) => act(async () => void fireEvent.press(screen.getByRole("button", { name })));
const pass = (seconds: number) => act(async () => jest.advanceTimersByTime(seconds * 1000));

// The fake timers also replace Date, so advancing them moves the clock from which the cooldown is
// computed.
beforeEach(() => jest.useFakeTimers());

test("after a refused attempt the form keeps its text and shows the reason", async () => {
  mockSession.signIn.mockRejectedValue(new UserFacingError("The password is incorrect."));
  render(<Sheet />);
  type("Email", "ann@lee.test");
  type("Password", " secret ");
  await press("Continue");
  // The blanks around the password arrive unchanged, as they may be part of it.
  expect(mockSession.signIn).toHaveBeenCalledWith("ann@lee.test", " secret ");
  screen.getByText("The password is incorrect.");
  screen.getByDisplayValue(" secret ");
  expect(screen.getByRole("button", { name: "Continue" })).toBeEnabled();
});

test("a form with an invalid field isn't sent", async () => {
  render(<Sheet first="signUp" />);
  type("Name", "Ann");
  type("Email", "ann@lee.test");
  type("Password", "short");
  await press("Create account");
  screen.getByText("Password must be at least 8 characters.");
  expect(mockSession.signUp).not.toHaveBeenCalled();
});

test("a field shows its error only after the user has typed in it", async () => {
  render(<Sheet first="signUp" />);
  const name = screen.getByLabelText("Name");
  fireEvent(name, "focus");
  fireEvent(name, "blur");
  // Passing through an empty field without typing is no reason for an error.
  expect(screen.queryByText(/Name must be/)).toBeNull();
  type("Name", "A");
  fireEvent(name, "blur");
  expect(screen.getByText("Name must be at least 2 characters.")).toHaveProp("accessibilityLiveRegion", "polite");
  type("Password", "long enough");
  // A field that was typed in and then emptied counts as used, so leaving it does show the error.
  type("Password", "");
  fireEvent(screen.getByLabelText("Password"), "blur");
  screen.getByText("Password must be at least 8 characters.");
});

test("switching the form keeps the email address and clears the password", async () => {
  render(<Sheet />);
  type("Email", "ann@lee.test");
  type("Password", "secret");
  await press(/Sign up/);
  screen.getByDisplayValue("ann@lee.test");
  expect(screen.queryByDisplayValue("secret")).toBeNull();
});

test("a reset link can be sent again after a minute, to the same address", async () => {
  mockSession.sendPasswordReset.mockResolvedValue(undefined);
  render(<Sheet />);
  await press("Forgot password?");
  type("Email", " ann@lee.test ");
  await press("Send reset link");
  // The message shows the address without its blanks.
  screen.getByText(/for ann@lee.test,/);
  expect(screen.getByRole("button", { name: "Resend in 1:00" })).toBeDisabled();
  // Of the 60 seconds, 59 have passed, so one is left.
  await pass(59);
  screen.getByText("Resend in 0:01");

  // Going back and forth does not shorten the wait.
  await press("Back to log in");
  await press("Forgot password?");
  expect(screen.getByRole("button", { name: "Send reset link" })).toBeDisabled();
  // The keyboard's submit key bypasses the disabled button, so the form itself must refuse. The
  // count stays at 1.
  await act(async () => void fireEvent(screen.getByLabelText("Email"), "submitEditing"));
  expect(mockSession.sendPasswordReset).toHaveBeenCalledTimes(1);
  await pass(1);
  await press("Send reset link");
  // The session gets the text as typed, blanks included; trimming happens only for display.
  expect(mockSession.sendPasswordReset.mock.calls).toEqual([[" ann@lee.test "], [" ann@lee.test "]]);
});
