/*
 * Renders ChatMarkdown and checks what a reader can see, press, hear and select. A mock stands in
 * for openLink, and its calls tell which address a press would open. Tests of an answer's end
 * render the same text twice, first with isStreaming and then without it. The table test goes a
 * level deeper: it feeds BlockViews from a parser of its own and counts the calls of drawSpans, to
 * see how little is drawn again. The mock and the window's dimensions outlive a test, so they are
 * reset.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Dimensions, StyleSheet } from "react-native";

import { openLink } from "@/platform/links/open-link";

import { createBlockParser } from "./block-parser";
import { ChatMarkdown } from "./chat-markdown";
import { BlockViews } from "./views/block-views";
import { MarkdownProvider, MEASURES, TONES } from "./views/markdown-context";
import * as spans from "./views/spans";

jest.mock("@/platform/links/open-link", () => ({ openLink: jest.fn() }));
// Copies the exports into a plain object, so that jest.spyOn can replace drawSpans below. The
// exports of an ES module may be read-only.
jest.mock("./views/spans", () => ({ __esModule: true, ...jest.requireActual("./views/spans") }));

beforeEach(() => jest.mocked(openLink).mockClear());

test.each([
  { text: "[[2]](cite:2)", name: "[2]", citations: ["https://a.b", "https://c.d"], opened: "https://c.d" },
  { text: "so [citation: 2].", name: "[2]", citations: ["https://a.b", "https://c.d"], opened: "https://c.d" },
  { text: "[[2]](cite:2)", name: "[2]", citations: ["https://a.b"], opened: undefined },
  { text: "[[1]](cite:1)", name: "[1]", citations: undefined, opened: undefined },
  { text: "[here](https://e.f?x=1&amp;y=2)", name: "here", citations: ["https://a.b"], opened: "https://e.f?x=1&y=2" },
])("a press on $text with $citations opens $opened", ({ text, name, citations, opened }) => {
  render(<ChatMarkdown citations={citations?.map((url) => ({ url }))}>{text}</ChatMarkdown>);
  fireEvent.press(screen.getByText(name));
  expect(jest.mocked(openLink).mock.calls).toEqual(opened ? [[opened]] : []);
});

// The no-break space is inside the link. spokenCitation trims it and an ordinary space is put
// before the number, which the expected label relies on.
test("a screen reader hears the source of a citation and the column of a cell", () => {
  const citations = [{ url: "https://a.b", title: "A guide to tides" }];
  render(
    <ChatMarkdown citations={citations}>
      {"The moon pulls.[\u00a0[1]](cite:1)\n\n| Place | Tide |\n|---|---|\n| Bay | 16 m |"}
    </ChatMarkdown>,
  );
  screen.getByLabelText("The moon pulls. [1] A guide to tides");
  screen.getByLabelText("Tide: 16 m");
});

test("a new row that makes a column wider leaves the texts above as they are", () => {
  // Made once for both renders, since React renders every consumer of a context again when its
  // value is a new object.
  const context = { measures: MEASURES.default, tone: TONES.default, citations: [], openLink };
  const parse = createBlockParser();
  const draw = (markdown: string) => (
    <MarkdownProvider value={context}>
      <BlockViews blocks={parse(markdown, true)} />
    </MarkdownProvider>
  );
  const table = `| Place | Tide |\n|---|---|\n${"| Bay | 16 m |\n".repeat(20)}`;
  const { rerender } = render(draw(table));
  // The spy starts after the first render, so the 20 rows drawn there don't count.
  const drawSpans = jest.spyOn(spans, "drawSpans");
  rerender(draw(`${table}| Mont-Saint-Michel | 14 m |\n`));
  // Those of the new row, and of the one before, which is complete only now.
  expect(drawSpans).toHaveBeenCalledTimes(4);
});

test("text can be selected once it has arrived", () => {
  const code = "```\nHello";
  const { rerender } = render(<ChatMarkdown isStreaming>{code}</ChatMarkdown>);
  const paragraph = () => screen.getByText("Hello");
  expect(paragraph()).toHaveProp("selectable", false);
  rerender(<ChatMarkdown>{code}</ChatMarkdown>);
  expect(paragraph()).toHaveProp("selectable", true);
});

// 100 lines are more than one of the highlighter's groups of 25, so several texts match during
// streaming.
test("code of any length is one text once it has arrived, so that it can be selected whole", () => {
  const code = `\`\`\`\n${"a line\n".repeat(100)}\`\`\``;
  const { rerender } = render(<ChatMarkdown isStreaming>{code}</ChatMarkdown>);
  expect(screen.getAllByText(/a line/).length).toBeGreaterThan(1);
  rerender(<ChatMarkdown>{code}</ChatMarkdown>);
  expect(screen.getAllByText(/a line/)).toHaveLength(1);
});

test("only checked tasks are struck through, also within a checked one", () => {
  render(<ChatMarkdown>{"- [x] Pack\n  - [x] Books\n  - [ ] Plants"}</ChatMarkdown>);
  const isStruck = (task: string) => String(screen.getByText(task).props.className).includes("line-through");
  expect(["Pack", "Books", "Plants"].map(isStruck)).toEqual([true, true, false]);
});

test("the room for a list's numbers grows with the system's font size", () => {
  const window = Dimensions.get("window");
  render(<ChatMarkdown>10. item</ChatMarkdown>);
  // Climbs from the number's text to the nearest view whose style sets a width, so the test
  // doesn't depend on how many views lie between.
  function widthOfNumbers(): number {
    let view = screen.getByText("10.");
    while (view.parent && StyleSheet.flatten(view.props.style)?.width === undefined) view = view.parent;
    return StyleSheet.flatten(view.props.style).width;
  }
  const usual = widthOfNumbers();
  act(() => Dimensions.set({ window: { ...window, fontScale: window.fontScale * 2 } }));
  // Slightly less than the factor of 2, so that a small rounding difference doesn't fail the test.
  expect(widthOfNumbers()).toBeGreaterThan(usual * 1.9);
  act(() => Dimensions.set({ window }));
});
