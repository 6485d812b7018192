/*
 * Takes the form through typing, submitting, cancelling and reopening, and checks what it shows
 * and what it hands to `onSubmit`. Submitted details outlast the form under their draft key. The
 * tests therefore use different keys or forget the draft, as one left behind could fill the fields
 * of a later test.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { ProjectFormSheet } from "./project-form-sheet";
import { forgetDetails } from "./unsaved-details";

const onSubmit = jest.fn();
/**
 * Runs the timers of the next second inside `act`, so that the state they change is rendered
 * before the next check.
 */
const settle = () => act(() => jest.advanceTimersByTime(1000));

const form = (props: Partial<Parameters<typeof ProjectFormSheet>[0]> = {}) => (
  <ProjectFormSheet
    draftKey="new"
    title="New project"
    submitLabel="Create"
    isPresented
    isPending={false}
    onDismiss={() => {}}
    onSubmit={onSubmit}
    {...props}
  />
);
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const create = () => fireEvent.press(screen.getByRole("button", { name: "Create" }));
/**
 * The errors in the order of their fields. They are found by parts of the English wording, so a
 * message worded differently would be missed here.
 */
const errors = () =>
  screen.queryAllByText(/is required|at least|too long/).map(({ props }) => props.children as string);

beforeEach(() => {
  // `settle` can move the clock only when the timers are fake.
  jest.useFakeTimers();
  onSubmit.mockClear();
});

test("errors show after the first try to submit, change as the user types, and are gone after cancelling", () => {
  render(form());
  expect(errors()).toEqual([]);
  create();
  expect(errors()).toEqual(["Name is required", "Description is required"]);
  // Outer spaces don't count: this text has 5 characters, but only 3 of the 4 needed.
  type("Project name", " abc ");
  expect(errors()).toEqual(["Use at least 4 characters", "Description is required"]);
  type("Project name", " abcd ");
  expect(errors()).toEqual(["Description is required"]);
  expect(onSubmit).not.toHaveBeenCalled();

  fireEvent.press(screen.getByRole("button", { name: "Cancel" }));
  // Cancelling calls `onDismiss`, which does nothing here, so the test closes the sheet itself.
  screen.rerender(form({ isPresented: false }));
  settle();
  screen.rerender(form({ initial: { name: "Tides" } }));
  expect(errors()).toEqual([]);
  expect(screen.getByLabelText("Project name").props.value).toBe("Tides");
});

test("submitted details are kept for another try, but not what was only typed", () => {
  const tides = { draftKey: "tides", initial: { name: "Tides", description: "High and low" } };
  // Each call mounts a new form, so typed text survives `close` only if it was submitted.
  const open = (props: Parameters<typeof form>[0]) => {
    const sheet = render(form(props));
    return { name: screen.getByLabelText("Project name").props.value as string, close: () => sheet.unmount() };
  };
  const typed = open(tides);
  type("Project name", "Neap tides");
  typed.close();
  const submitted = open(tides);
  expect(submitted.name).toBe("Tides");
  type("Project name", "Spring tides");
  create();
  // The second argument leaves out the description, which the user hasn't touched.
  expect(onSubmit).toHaveBeenCalledWith(expect.objectContaining({ name: "Spring tides" }), { name: "Spring tides" });
  submitted.close();

  const other = open({ draftKey: "reefs", initial: { name: "Reefs" } });
  expect(other.name).toBe("Reefs");
  other.close();
  // The draft replaced the name "Tides". As the initial name is now another, the draft's name
  // gives way to it.
  const renamed = open({ ...tides, initial: { ...tides.initial, name: "Renamed by others" } });
  expect(renamed.name).toBe("Renamed by others");
  renamed.close();
  // The initial name is "Tides" again and the draft returns, so the form before only passed over
  // it. The new description doesn't matter, because the draft changed just the name.
  const again = open({ ...tides, initial: { ...tides.initial, description: "Changed by others" } });
  expect(again.name).toBe("Spring tides");
  // The same rule holds while the form stays open.
  screen.rerender(form({ ...tides, initial: { name: "Renamed by others" } }));
  expect(screen.getByLabelText("Project name").props.value).toBe("Renamed by others");
  again.close();
  forgetDetails("tides");
  expect(open(tides).name).toBe("Tides");
});

test("a late suggestion fills the fields that the user hasn't changed", () => {
  render(form({ initial: { name: "Old title" } }));
  type("Project name", "My own name");
  screen.rerender(form({ initial: { name: "Suggested", description: "What it is about" } }));
  fireEvent.press(screen.getByRole("button", { name: "Use 🚀 as the project icon" }));
  create();
  // The suggested description is among the details, but not among the changes, since the user
  // didn't type it.
  expect(onSubmit).toHaveBeenCalledWith(
    { name: "My own name", description: "What it is about", systemPrompt: "", symbol: "🚀" },
    { name: "My own name", symbol: "🚀" },
  );
});

test("no other icon can be chosen while the details are being saved", () => {
  const initial = { name: "Tides", description: "High and low" };
  render(form({ draftKey: "stored", initial, isPending: true }));
  fireEvent.press(screen.getByRole("button", { name: "Use 🚀 as the project icon" }));
  // Once saving is over, submitting shows whether the press was recorded: there is no symbol and
  // no change.
  screen.rerender(form({ draftKey: "stored", initial }));
  create();
  expect(onSubmit).toHaveBeenCalledWith(expect.objectContaining({ symbol: undefined }), {});
});

test("a project's own icon is offered, also when it is none of the usual ones", () => {
  render(form({ draftKey: "seals", initial: { name: "Seals", description: "On the sandbank", symbol: "🦭" } }));
  const symbols = () => screen.getAllByRole("button", { name: /as the project icon/ });
  // The 20 usual icons and the seal, which comes first.
  expect(symbols()).toHaveLength(21);
  expect(symbols()[0]).toBeSelected();
  fireEvent.press(screen.getByRole("button", { name: "Use 🚀 as the project icon" }));
  expect(symbols()[0]).not.toBeSelected();
  // The seal stays on offer, because it comes from `initial` and not from the current choice.
  expect(symbols()).toHaveLength(21);
});
