/*
 * Covers the way from a download to what is drawn: readFileText stops an endless stream, and the
 * cutting functions turn its result into pieces or rows.
 */
import { cutMarkdownText, cutPlainText, MAX_CHARACTERS, readFileText, tableRows } from "./file-text";

const whole = (text: string) => ({ text, isCut: false });

test("reads the beginning of an endless file, and cancels the rest", async () => {
  const cancel = jest.fn();
  // A line has 5 characters in 6 bytes, so a chunk has 12,000 bytes. Fifty chunks fill the buffer
  // of 600,000 bytes exactly, and the next one sets isCut.
  const line = new TextEncoder().encode("Käse\n".repeat(2000));
  const body = new ReadableStream({ pull: (stream) => stream.enqueue(line), cancel });
  jest.spyOn(globalThis, "fetch").mockResolvedValue(new Response(body));
  const { text, isCut } = await readFileText("https://a.example/a.txt");
  expect([text.length, isCut, text.slice(0, 5)]).toEqual([MAX_CHARACTERS, true, "Käse\n"]);
  expect(cancel).toHaveBeenCalled();
});

test("long texts are drawn in pieces that say the same", () => {
  // Each emoji is two UTF-16 units, so the lengths below are counted by code point, as the pattern
  // with the "u" flag does.
  const text = `${"A short line.\n".repeat(500)}\n${"😀".repeat(5000)}`;
  const pieces = cutPlainText(whole(text));
  expect(Math.max(...pieces.map((piece) => [...piece].length))).toBeLessThanOrEqual(2000);
  expect(pieces.join("").replaceAll("\n", "")).toBe(text.replaceAll("\n", ""));

  // 200 paragraphs of 20 characters make 4000, twice the length of a piece, while the link target
  // stands once at the very end.
  const section = "See [the note][1].\n\n".repeat(200);
  const sections = cutMarkdownText(whole(`${section}[1]: https://a.example`));
  expect(sections.length).toBeGreaterThan(1);
  for (const piece of sections) expect(piece).toContain("[1]: https://a.example");
});

test("a table begins with its first rows, the last of them whole", () => {
  const row = "Anna;Berlin;7\n";
  expect(tableRows(whole(row.repeat(100_000)))).toHaveLength(200);
  // The unfinished "An" parses as a third row, and is dropped because the text is cut and has
  // fewer than 200 rows.
  expect(tableRows({ text: `${row}${row}An`, isCut: true })).toEqual([
    ["Anna", "Berlin", "7"],
    ["Anna", "Berlin", "7"],
  ]);
});
