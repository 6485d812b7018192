/*
 * Tests the folding of a single disclosure over time, then how a group of steps is shown during
 * and after an answer. Fake timers drive the automatic opening and closing, so time moves only
 * through pass. The group tests render the same two steps with isAnswering on or off, and the last
 * one carries row state across an unmount.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import type { PropsWithChildren } from "react";
import { Text } from "react-native";

import { createRowStates, RowStatesProvider } from "@/chat/store/row-states";

import type { AnswerStep } from "../answer-parts";
import { Disclosure, type DisclosureProps } from "./disclosure";
import { StepGroup } from "./step-group";

/**
 * Disabled queries keep components that use the client from fetching during a test.
 */
const client = new QueryClient({ defaultOptions: { queries: { enabled: false } } });
const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

beforeEach(() => jest.useFakeTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
/**
 * Fits tests with at most one open disclosure, as queryByRole throws when several buttons match.
 */
const isOpen = () => screen.queryByRole("button", { expanded: true }) !== null;

function disclosure(props: Partial<DisclosureProps>) {
  return (
    <Disclosure stateKey="step" active={false} busyLabel="Thinking…" label="Thought" {...props}>
      <Text>Hm.</Text>
    </Disclosure>
  );
}

test("a running step shows what it does for a moment, and stays busy until just after its end", () => {
  const { rerender } = render(disclosure({ active: true }));
  expect(isOpen()).toBe(true);
  // Left alone, the step has closed itself by 2600 ms although it is still active.
  pass(2600);
  expect(isOpen()).toBe(false);
  rerender(disclosure({ active: false }));
  // The busy label must hold at 399 ms after the end and give way at 400 ms.
  pass(399);
  expect(screen.getByRole("button", { name: "Thinking…" })).toBeOnTheScreen();
  pass(1);
  expect(screen.getByRole("button", { name: "Thought" })).toBeOnTheScreen();
});

test("a running step closes when the answer begins, but not if the user has opened it", () => {
  const { rerender } = render(disclosure({ active: true }));
  rerender(disclosure({ active: true, hasAnswer: true }));
  expect(isOpen()).toBe(false);
  fireEvent.press(screen.getByRole("button"));
  // Long enough for the automatic closing to have happened; a step opened by hand must outlast
  // both that and the end of its activity.
  pass(5000);
  rerender(disclosure({ hasAnswer: true }));
  expect(isOpen()).toBe(true);
});

test("a step without anything to show can't be opened", () => {
  render(disclosure({ active: true, disabled: true }));
  pass(100);
  expect(screen.queryByRole("button")).toBeNull();
  expect(screen.queryByText("Hm.")).toBeNull();
});

describe("steps of an answer", () => {
  // Both steps are superseded and neither has a running status, so they count as finished even
  // while isAnswering is true.
  const steps: AnswerStep[] = [
    { key: "r", isSuperseded: true, part: { type: "reasoning", id: "r", state: "done", text: "Hm." } },
    {
      key: "p",
      isSuperseded: true,
      part: { type: "progress", name: "Counting", steps: [{ name: "One", tags: [], values: [] }] },
    },
  ];
  const group = (isAnswering: boolean) => (
    <StepGroup stateKey="answer" steps={steps} isAnswering={isAnswering} hasAnswer />
  );

  test("of a saved chat are one line", () => {
    render(group(false), { wrapper });
    // The summary reads "Thought" because the group has reasoning and no web search.
    fireEvent.press(screen.getByRole("button", { name: "Thought" }));
    pass(100);
    expect(screen.getByText("Reasoning")).toBeOnTheScreen();
    expect(screen.getByText("One")).toBeOnTheScreen();
  });

  test("that were generated on this screen stay as the user left them, also when their row comes back", () => {
    // Created outside the tree, so that it outlives the unmount below.
    const memory = createRowStates();
    const { unmount, rerender } = render(<RowStatesProvider value={memory}>{group(true)}</RowStatesProvider>, {
      wrapper,
    });
    // The pattern matches the label with or without its ellipsis.
    fireEvent.press(screen.getByRole("button", { name: /Counting/ }));
    rerender(<RowStatesProvider value={memory}>{group(false)}</RowStatesProvider>);
    unmount();
    // The new mount starts with isAnswering false. Only the remembered live flag keeps one line
    // per step here; without it the group would fold into its summary.
    render(<RowStatesProvider value={memory}>{group(false)}</RowStatesProvider>, { wrapper });
    expect(screen.getByRole("button", { name: "Thought", expanded: false })).toBeOnTheScreen();
    expect(screen.getByRole("button", { name: "Counting", expanded: true })).toBeOnTheScreen();
    expect(screen.getByText("One")).toBeOnTheScreen();
  });
});
