/*
 * Tests the calculations behind the file screens as plain functions, without rendering anything.
 * Most cases are tables whose rows run as separate tests, with the row's values filled into the
 * title.
 */
import type { Attachment } from "@/api/attachments";

import { gridGeometry } from "./grid-geometry";
import { filterKnowledge, type KnowledgeFilter } from "./knowledge-filter";
import { projectFiles } from "../project-files";
import { followFile } from "./open-file";
import { storageShare, storageText, storageTone } from "./storage-share";

// At 360 the room is 328, where only one tile of the smallest size fits; the minimum of two
// columns gives (328 - 12) / 2 = 158. At 600 the room of 568 holds three, each 544 / 3 wide.
test.each([
  [320, 2, 138],
  [360, 2, 158],
  [412, 2, 184],
  [600, 3, 181.33],
  [800, 4, 183],
])("a window of %d points has %d columns of %d", (width, columns, tile) => {
  // Rounded to two decimals, since a third has no exact value to compare with.
  const geometry = gridGeometry(width);
  expect([geometry.columns, Number(geometry.tileWidth.toFixed(2))]).toEqual([columns, tile]);
});

const MB = 1024 * 1024;
// 950 of 1024 is 92.8, rounded to 93 and past the threshold of 90. Exactly 50 already counts as a
// warning, twice the limit is capped at 100, and a limit of 0 gives 0 instead of a division by
// zero.
test.each([
  [950 * MB, 1024 * MB, 93, "destructive"],
  [512 * MB, 1024 * MB, 50, "warning"],
  [10 * MB, 1024 * MB, 1, "success"],
  [2048 * MB, 1024 * MB, 100, "destructive"],
  [10 * MB, 0, 0, "success"],
])("%d of %d bytes are %d percent, in the colour of %s", (used, limit, percent, tone) => {
  expect(storageShare({ used, limit })).toBe(percent);
  expect(storageTone(percent)).toBe(tone);
});

// A limit of 0 is treated like an absent one.
test.each([
  [1024 * MB, "10 MB of 1 GB used"],
  [0, "10 MB"],
  [undefined, "10 MB"],
])("of a limit of %p bytes the vault says %p", (limit, text) => {
  expect(storageText({ used: 10 * MB, limit })).toBe(text);
});

/**
 * The file name also serves as the id.
 */
const named = (fileName: string, type: Attachment["type"] = "FILE"): Attachment => ({ id: fileName, type, fileName });
const pdf = named("lease.pdf");
const notes = named("notes.md");
const photo = named("sky.png", "IMAGE");
const site = named("", "LINK");

// A PDF and a Markdown file both count as documents, so the first row has one group and offers no
// filters. Filters come in a fixed order, while the files shown keep the order of the input.
test.each<[string, Attachment[], KnowledgeFilter, KnowledgeFilter[], Attachment[]]>([
  ["one kind alone offers no choice", [pdf, notes], "all", [], [pdf, notes]],
  ["the kinds that are there", [photo, site], "all", ["all", "links", "images"], [photo, site]],
  ["one of them", [pdf, photo, notes], "documents", ["all", "documents", "images"], [pdf, notes]],
  ["all when the chosen kind is gone", [pdf, site], "images", ["all", "documents", "links"], [pdf, site]],
])("knowledge can be narrowed: %s", (_, files, chosen, available, shown) => {
  expect(filterKnowledge(files, chosen)).toMatchObject({ available, shown });
});

// Each letter is the id of a file, and "b" is open on page 1 before the change. In "ac" it is
// gone, so page 1 now shows "c"; in "a" that page no longer exists and the id becomes undefined.
test.each([
  ["stays open when one comes before it", "xabc", { page: 2, id: "b" }],
  ["stays open when one before it goes", "bc", { page: 0, id: "b" }],
  ["is followed by the next when it goes itself", "ac", { page: 1, id: "c" }],
  ["leaves an empty place at the end", "a", { page: 1, id: undefined }],
])("an open file %s", (_, ids, open) => {
  const files = [...ids].map((id) => ({ id }));
  expect(followFile(files, { page: 1, id: "b" })).toEqual(open);
});

// "lease" is in both folders and stays at its first position.
test("a project's file that is in two folders is listed once", () => {
  const record = (id: string) => ({ id, type: "FILE" as const, fileName: `${id}.pdf` });
  const folders = [["lease", "plan"], ["lease"]].map((ids) => ({ attachments: ids.map(record) }));
  expect(projectFiles({ id: "p", drives: [{ folders }] }).map(({ id }) => id)).toEqual(["lease", "plan"]);
});
