/*
 * Pins the wording and precedence of the step helpers with tables of small fixtures run through
 * the real translations. The builders fill in the required fields, so that each row states only
 * what decides its result. Labels are checked for one part in both its busy and done form, and
 * summaries for a list of parts.
 */
import type { ProgressPart, ProgressStep, ReasoningPart, SourceLink } from "@/chat/parts/message-part";
import { t } from "@/i18n";

import { busyLabel, doneLabel, generatesMedia, groupSummary, searchQuery } from "./step-kinds";

/**
 * A bare step has no name, tags or values and so matches no kind; each override adds one reason to
 * match.
 */
const step = (fields: Partial<ProgressStep> = {}): ProgressStep => ({ name: "", tags: [], values: [], ...fields });
const part = (name: string | undefined, ...steps: Partial<ProgressStep>[]): ProgressPart => ({
  type: "progress",
  name,
  steps: steps.map(step),
});
const link: SourceLink = { type: "LINK", url: "https://a.example", title: "A" };
const text = (value: string) => ({ type: "TEXT" as const, value });
const thought: ReasoningPart = { type: "reasoning", id: "r", state: "done", text: "Hm." };

// Kinds are tried in a fixed order, not in step order: an IMAGE step before a GLOBE step still
// gives a web search. The magic name decides the busy title, yet one link is enough to turn the
// done label into a result count. "Reading resources" is a search because it contains "source".
test.each<[string, ProgressPart, string, string]>([
  ["the magic choice", part("Zephal Magic", { values: [link] }), "Zephal Magic…", "Searched the web\u00a0· 1 results"],
  ["a search by its word", part("x", { name: "Reading resources" }), "Searching the web…", "Searched the web"],
  ["a search by an address", part("x", { tags: ["https://a.example"] }), "Searching the web…", "Searched the web"],
  [
    "a search before all else",
    part("x", { icon: "IMAGE" }, { icon: "GLOBE" }),
    "Searching the web…",
    "Searched the web",
  ],
  ["a look into old chats", part("x", { name: "Searching chat history" }), "Searching chat…", "Searched chat"],
  ["a picture", part("x", { name: "Removing the background" }), "Planning image…", "Image planned"],
  ["a name of its own", part("Analyzing data", {}), "Analyzing data…", "Analyzing data"],
  ["no name", part(" Flow ", {}), "Working…", "Completed"],
  [
    "no name, but a step that runs",
    part("flow", { name: "Reading page...", status: "IN_PROGRESS" }, { name: "Waiting" }),
    "Reading page…",
    "Completed",
  ],
])("%s titles a part", (_name, progress, busy, done) => {
  expect(busyLabel(progress, t)).toBe(busy);
  expect(doneLabel(progress, t)).toBe(done);
});

// Without a web search or reasoning the count is of parts: three steps in two parts give 2.
test.each([
  ["Thought and searched the web\u00a0· 2 results", [thought, part("x", { values: [link, link] })]],
  ["Thought and searched the web", [part("x", { icon: "GLOBE" }), thought]],
  ["Searched the web\u00a0· 1 results", [part("x", { values: [link] }), part("y", {})]],
  ["Thought", [thought, part("x", {}, {})]],
  ["Worked through 2 steps", [part("x", {}, {}), part("y", {})]],
])("%s", (summary, parts) => expect(groupSummary(parts, t)).toBe(summary));

// Only the first text is tried. When it is blank, the search moves on to the tags and never
// reaches "pumps"; addresses and blank tags are skipped, which leaves "old".
test.each([
  ["its first text", { values: [link, text(" pumps ")], tags: ["old"] }, "pumps"],
  [
    "a tag when the first text is blank",
    { values: [text(" "), text("pumps")], tags: ["https://a.b", " ", "old"] },
    "old",
  ],
  ["nothing else", { tags: ["https://a.b"] }, undefined],
])("the query of a search is %s", (_name, fields, query) => expect(searchQuery(step(fields))).toBe(query));

// Image is tested before video, so a name with both words makes an image. Without "generat" in the
// name there is no media.
test.each([
  ["Generating image of a video", "image"],
  ["Video generation", "video"],
  ["Editing image", undefined],
])("%s makes %s", (name, kind) => expect(generatesMedia(step({ name }))).toBe(kind));
