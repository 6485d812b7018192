import { act, render, screen } from "@testing-library/react-native";

import { ChatMarkdown } from "../chat-markdown";

const mockToSvg = jest.fn<string, [tex: string]>();
jest.mock("@/utils/lazy-view", () => ({ loadCode: () => Promise.resolve({ toSvg: mockToSvg }) }));

const TIME_FOR_ONE = 5;

beforeEach(() => {
  jest.useFakeTimers();
  let now = 0;
  jest.spyOn(performance, "now").mockImplementation(() => now);
  mockToSvg.mockImplementation(() => {
    now += TIME_FOR_ONE;
    return '<svg width="2ex" height="2ex"></svg>';
  });
});
afterEach(() => jest.useRealTimers());

const sentence = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => `$${name}_{${index}}$`).join(" and ");
const drawn = () => screen.queryAllByLabelText(/^[a-x][₀-₉]+$/).map((formula) => formula.props["aria-label"]);

test("formulas are drawn a few at a time, from the end of the text, and stay drawn", async () => {
  const { rerender } = render(<ChatMarkdown>{sentence("x", 6)}</ChatMarkdown>);
  screen.getByText("x₀");
  await act(() => Promise.resolve());
  expect(drawn()).toEqual(["x₄", "x₅"]);
  act(() => jest.runOnlyPendingTimers());
  expect(drawn()).toEqual(["x₂", "x₃", "x₄", "x₅"]);

  // More than are remembered.
  const longer = [sentence("x", 6), ...["a", "b", "c", "d"].map((name) => sentence(name, 150))].join("\n\n");
  rerender(<ChatMarkdown>{longer}</ChatMarkdown>);
  act(() => jest.runAllTimers());
  mockToSvg.mockClear();
  rerender(<ChatMarkdown citations={[]}>{longer}</ChatMarkdown>);
  expect(drawn()).toHaveLength(606);
  expect(mockToSvg).not.toHaveBeenCalled();
});
