import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { UserFacingError } from "@/api/errors";
import { showAlert } from "@/design/dialogs/show-alert";

import { NameSection } from "./name-section";

const mockSession = { updateName: jest.fn() };
jest.mock("@/api/session", () => ({ useAuth: { getState: () => mockSession } }));
jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));

const field = () => screen.getByLabelText("Name");
const save = () => screen.queryByRole("button", { name: "Save" });
const done = () => act(async () => void fireEvent(field(), "submitEditing"));

beforeEach(() => mockSession.updateName.mockReset().mockResolvedValue(undefined));

test("an account without a name is asked for one only when it is sent", async () => {
  render(<NameSection name="" />);
  expect(save()).toBeNull();
  expect(screen.queryByText("Name cannot be empty.")).toBeNull();
  await done();
  screen.getByText("Name cannot be empty.");
  expect(mockSession.updateName).not.toHaveBeenCalled();
});

test("a new name is saved and shown without the blanks around it", async () => {
  const { rerender } = render(<NameSection name="Ann" />);
  fireEvent.changeText(field(), "Ann ");
  expect(save()).toBeNull();
  fireEvent.changeText(field(), " Anna ");
  await act(async () => void fireEvent.press(save()!));
  expect(mockSession.updateName.mock.calls).toEqual([[" Anna "]]);
  rerender(<NameSection name="Anna" />);
  expect(field()).toHaveProp("value", "Anna");
  expect(save()).toBeNull();
});

test("a name from another device is shown, unless the user has typed one", () => {
  const { rerender } = render(<NameSection name="Ann" />);
  rerender(<NameSection name="Anna" />);
  expect(field()).toHaveProp("value", "Anna");
  fireEvent.changeText(field(), "Annie");
  rerender(<NameSection name="Anne" />);
  expect(field()).toHaveProp("value", "Annie");
});

test("a name that can't be saved stays in the field", async () => {
  mockSession.updateName.mockRejectedValue(new UserFacingError("Too many requests."));
  render(<NameSection name="Ann" />);
  fireEvent.changeText(field(), "Anna");
  await done();
  expect(showAlert).toHaveBeenCalledWith({ title: "Couldn't update your name", message: "Too many requests." });
  expect(field()).toHaveProp("value", "Anna");
  expect(save()).toBeEnabled();
});
