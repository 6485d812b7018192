/*
 * Tests the sheet with a fake session, survey and alert, and with fake timers. Tracked events and
 * survey answers land in one list, so their content, number and order are checked together.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { ServiceError } from "@/api/errors";
import { showAlert } from "@/design/dialogs/show-alert";
import { analytics } from "@/utils/analytics";

import { DeleteAccountSheet } from "./delete-account-sheet";

/**
 * Jest moves `jest.mock` above these lines and lets its factories use outer variables only if
 * their names start with `mock`.
 */
const mockSteps: unknown[] = [];
const mockSession = { deleteAccount: jest.fn() };
// `mockSession` is read only when `getState` is called, by which time it has its value.
jest.mock("@/api/session", () => ({ useAuth: { getState: () => mockSession } }));
jest.mock("@/api/mutations", () => ({
  MO: { SurveyCollect: { mutationFn: async (answer: unknown) => void mockSteps.push(answer) } },
}));
jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));

const field = () => screen.getByLabelText("Type “DELETE” to proceed");
const button = () => screen.getByRole("button", { name: "Delete account" });
/**
 * Lets pending promises and timers finish inside `act`, so that the sheet has rendered the
 * outcome.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(1000));

beforeEach(() => {
  jest.useFakeTimers();
  // Emptied in place, since the mocks hold on to this same array.
  mockSteps.length = 0;
  jest.spyOn(analytics, "track").mockImplementation((event) => void mockSteps.push(event));
  render(
    <QueryClientProvider client={new QueryClient()}>
      <DeleteAccountSheet isPresented reason="bugs" description="It ate my homework" onDismiss={jest.fn()} />
    </QueryClientProvider>,
  );
});

test.each([
  ["DELETE", true],
  [" DELETE ", true],
  ["delete", false],
  ["DELETE.", false],
])("%p confirms: %p", (text, isConfirmed) => {
  fireEvent.changeText(field(), text);
  if (isConfirmed) expect(button()).toBeEnabled();
  else expect(button()).toBeDisabled();
});

test("a deletion that fails says so and can be tried again", async () => {
  // The first attempt fails and the second succeeds.
  mockSession.deleteAccount.mockRejectedValueOnce(new ServiceError("no", 500)).mockResolvedValueOnce(undefined);
  fireEvent.changeText(field(), "DELETE");
  fireEvent.press(button());
  // A second press during the deletion must not start another; the single call below proves it.
  fireEvent.press(button());
  await settle();
  expect(mockSession.deleteAccount).toHaveBeenCalledTimes(1);
  expect(mockSteps).toEqual([
    { name: "delete_account", parameters: { reason: "bugs" } },
    {
      body: {
        type: "mobile_feedback_event",
        question: "account_delete",
        answer: { value: ["bugs"] },
        description: "It ate my homework",
        pageLocation: "delete_account",
        context: "profile",
      },
    },
  ]);
  expect(showAlert).toHaveBeenLastCalledWith({
    title: "Couldn't delete your account",
    message: "Something went wrong. Please try again.",
  });

  // The typed word has to survive the failure, so that the user can try again at once.
  expect(field()).toHaveProp("value", "DELETE");
  fireEvent.press(button());
  await settle();
  expect(showAlert).toHaveBeenLastCalledWith({ title: "Account deleted successfully" });
});
