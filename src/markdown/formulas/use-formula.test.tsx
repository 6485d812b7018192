/*
 * Renders chat text with a fake typesetter and a fake clock. Each call of mockToSvg moves the
 * clock on, so the tests control how much is drawn before the next timer runs. MathJax counts as
 * loaded once the promise of loadCode resolves.
 */
import { act, render, screen } from "@testing-library/react-native";
import { SvgXml } from "react-native-svg";

import { ChatMarkdown } from "../chat-markdown";

/**
 * Jest lifts jest.mock above the imports and lets its factory use outer variables only if their
 * names begin with "mock".
 */
const mockToSvg = jest.fn<string, [tex: string]>();
jest.mock("@/utils/lazy-view", () => ({ loadCode: () => Promise.resolve({ toSvg: mockToSvg }) }));

const TIME_FOR_ONE = 5;
let now = 0;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(performance, "now").mockImplementation(() => now);
  mockToSvg.mockImplementation(() => {
    now += TIME_FOR_ONE;
    return '<svg width="2ex" height="2ex"></svg>';
  });
});

const sentence = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => `$${name}_{${index}}$`).join(" and ");
const drawn = () => screen.queryAllByLabelText(/^[a-x][₀-₉]+$/).map((formula) => formula.props["aria-label"]);

test("formulas are drawn a few at a time, from the end of the text, and stay drawn", async () => {
  const { rerender } = render(<ChatMarkdown>{sentence("x", 6)}</ChatMarkdown>);
  screen.getByText("x₀");
  // Lets loadCode resolve, which starts the queue.
  await act(() => Promise.resolve());
  expect(drawn()).toEqual(["x₄", "x₅"]);
  act(() => jest.runOnlyPendingTimers());
  expect(drawn()).toEqual(["x₂", "x₃", "x₄", "x₅"]);

  // More than are remembered.
  const longer = [sentence("x", 6), ...["a", "b", "c", "d"].map((name) => sentence(name, 150))].join("\n\n");
  rerender(<ChatMarkdown>{longer}</ChatMarkdown>);
  act(() => jest.runAllTimers());
  mockToSvg.mockClear();
  // The text has 6 + 4 * 150 = 606 formulas, but the cache holds 500. The others must come from
  // the state of useFormula, or they would be typeset again.
  rerender(<ChatMarkdown citations={[]}>{longer}</ChatMarkdown>);
  expect(drawn()).toHaveLength(606);
  expect(mockToSvg).not.toHaveBeenCalled();
});

test("formulas that are shown again have their size at once, and are drawn a few at a time", async () => {
  const text = <ChatMarkdown>{sentence("x", 30)}</ChatMarkdown>;
  render(text);
  await act(() => Promise.resolve());
  act(() => jest.runAllTimers());
  screen.unmount();

  // Cached formulas don't call mockToSvg, so here each look at the clock has to take time itself.
  jest.spyOn(performance, "now").mockImplementation(() => (now += 1));
  const drawings = () => screen.UNSAFE_queryAllByType(SvgXml).length;
  render(text);
  // All 30 labels are there, since the sizes come from the cache, while the SVG views still wait
  // for their turn.
  expect(drawn()).toHaveLength(30);
  expect(drawings()).toBeLessThan(10);
  act(() => jest.runOnlyPendingTimers());
  expect(drawings()).toBeLessThan(20);
  act(() => jest.runAllTimers());
  expect(drawings()).toBe(30);
});
