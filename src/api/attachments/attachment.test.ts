/*
 * Checks the helpers that decide how an attachment is typed, named, shown and opened, without a
 * network or mocks. Most tests are tables whose rows sit on either side of a rule: a limit and one
 * byte more, a name with and without an extension. The helpers build on each other, as the badge
 * and the viewer address both depend on the kind, so one changed rule can fail several tables.
 */
import {
  acceptedTypeOf,
  attachmentHost,
  attachmentKind,
  attachmentLabel,
  attachmentTag,
  attachmentViewerUrl,
  formatStorage,
  isOverSizeLimit,
  parseDelimited,
  readProjectAttachments,
  type Attachment,
} from ".";

const attachment = (fields: Partial<Attachment>): Attachment => ({ id: "1", type: "FILE", ...fields });

// A specific type wins over the extension, so "page.html" given as text/plain stays text/plain. An
// empty type or application/octet-stream leaves the decision to the name.
test.each([
  ["report", "APPLICATION/PDF", "application/pdf"],
  ["page.html", "text/plain", "text/plain"],
  ["NOTES.TXT", "", "text/plain"],
  ["page.html", "application/octet-stream", "application/xhtml+xml"],
  ["photo.HEIF", "", "image/heic"],
  ["photo", "image/heif-sequence", "image/heic"],
  ["pdf", "", "application/pdf"],
  ["config.yaml", "", null],
  ["Makefile", "", null],
  ["report.", "", null],
  ["", "", null],
])("the accepted type of %p, given as %p, is %p", (fileName, mimeType, type) => {
  expect(acceptedTypeOf(fileName, mimeType)).toBe(type);
});

// The limits are inclusive: 10 × 1024 × 1024 bytes for an image, 50 × 1024 × 1024 for a PDF. An
// unknown size passes.
test.each([
  ["image/png", 10_485_760, false],
  ["image/png", 10_485_761, true],
  ["application/pdf", 52_428_800, false],
  ["application/pdf", 52_428_801, true],
  ["application/pdf", undefined, false],
])("%s of %p bytes is over the limit: %p", (mimeType, bytes, isOver) => {
  expect(isOverSizeLimit(mimeType, bytes)).toBe(isOver);
});

// The casts bring in types that the union doesn't allow. "unnamed" has no dot, so the address
// decides, and only by its last path segment: neither "v1.2" nor "sig=a.b" counts as an extension.
test.each<[Partial<Attachment>, string, string]>([
  [{ fileName: "report.PDF" }, "pdf", "PDF"],
  [{ type: "GLOBAL_IMAGE", fileName: "scan.pdf" }, "image", "PDF"],
  [{ type: "LINK", url: "https://a.test/x.pdf" }, "link", "URL"],
  [{ type: "PASTED_TEXT_FILE" }, "text", "FILE"],
  [{ type: "CONNECTED_APP_FILE", fileName: "deck.pptx" }, "document", "PPTX"],
  [{ fileName: "archive.zip" }, "document", "ZIP"],
  [{ fileName: "main.rs" }, "text", "RS"],
  [{ fileName: "Makefile", mimeType: "text/x-makefile" }, "text", "FILE"],
  [{ fileName: "a.odt", mimeType: "text/vnd.oasis.opendocument.text" }, "document", "ODT"],
  [{ type: "file" as "FILE", fileName: "notes.markdown" }, "document", "MARK"],
  [{ type: "OTHER" as "FILE", fileName: "a.zip" }, "link", "URL"],
  [{ fileName: "unnamed", url: "https://a.test/v1.2/table.csv?sig=a.b" }, "csv", "CSV"],
  [{ url: "https://a.test/v1.2/table" }, "document", "FILE"],
])("%p is shown as %s with the badge %s", (fields, kind, tag) => {
  expect([attachmentKind(attachment(fields)), attachmentTag(attachment(fields))]).toEqual([kind, tag]);
});

test("an empty title or name counts as missing", () => {
  expect(attachmentLabel(attachment({ title: "", fileName: "a.txt" }))).toBe("a.txt");
  expect(attachmentLabel(attachment({ title: "", fileName: "" }))).toBe("Untitled");
});

test("the host of a link leaves www. out", () => {
  expect(attachmentHost(attachment({ url: "http://www.a.test:81/b" }))).toBe("a.test:81");
  expect(attachmentHost(attachment({ url: "a.test/b" }))).toBe("");
});

const encoded = "https%3A%2F%2Fa.test%2Fx";
// The protocol is checked before the extension, so a .docx under file: gets no viewer.
test.each([
  ["https://a.test/x.docx", `http://localhost:8787/viewer/office/op/embed.aspx?src=${encoded}.docx`],
  ["https://a.test/x.pdf", `http://localhost:8787/viewer/document/viewer?url=${encoded}.pdf&embedded=true`],
  ["https://a.test/x.txt", "https://a.test/x.txt"],
  ["https://a.test/x.epub", ""],
  ["javascript:alert(1)", ""],
  ["file:///data/x.docx", ""],
  [undefined, ""],
])("%p opens at %p", (url, address) => {
  expect(attachmentViewerUrl(attachment({ url }))).toBe(address);
});

// 1,048,575 / 1024 is just below 1024, so the unit stays KB although the number rounds up to
// 1,024.
test.each([
  [0, "0 B"],
  [1023, "1,023 B"],
  [1536, "1.5 KB"],
  [1_048_575, "1,024 KB"],
  [5_366_336, "5.12 MB"],
  [1024 ** 5, "1,024 TB"],
  [-2048, "2 KB"],
])("%p bytes read %s", (bytes, text) => expect(formatStorage(bytes)).toBe(text));

// In the first text ";" gives four cells and "," three, so ";" wins. Quoted delimiters and line
// breaks stay inside their cell.
test.each([
  [
    "a;b,c\nd;e\n",
    [
      ["a", "b,c"],
      ["d", "e"],
    ],
  ],
  [
    "a\tb, c\nd\te",
    [
      ["a", "b, c"],
      ["d", "e"],
    ],
  ],
  [
    'Report\n"Smith; Anna";"said ""hi"",\nand left"\nB;2',
    [["Report"], ["Smith; Anna", 'said "hi",\nand left'], ["B", "2"]],
  ],
  [
    '"Anna\r\nSmith";A\r\n"B";2',
    [
      ["Anna\nSmith", "A"],
      ["B", "2"],
    ],
  ],
  ["word", [["word"]]],
])("the rows of %p", (text, rows) => expect(parseDelimited(text)).toEqual(rows));

test("invalid attachments of a project are left out", () => {
  const whole = attachment({});
  expect(readProjectAttachments([null, "FILE", { id: "2" }, whole, { id: 3, type: "FILE" }])).toEqual([whole]);
});
