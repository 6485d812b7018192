/*
 * Tests how `AttachmentPreview` loads files, fails and recovers, with `fetch` mocked in the tests
 * that load a file.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";

import type { Attachment } from "@/api/attachments";

import { AttachmentPreview } from "./attachment-preview";

const URL = "https://a.example/file";
/**
 * The given fields come last, so a case can also take the address away with `url: undefined`.
 */
const show = (fields: Partial<Attachment>, isInView = true) =>
  render(<AttachmentPreview attachment={{ id: "a", type: "FILE", url: URL, ...fields }} isInView={isInView} />);

test("a file that can't be loaded can be tried again", async () => {
  // Only the first request fails; the second answer is set up after the failure has shown.
  const load = jest.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response("", { status: 403 }));
  show({ fileName: "notes.txt" });
  await screen.findByText("Couldn't load this file (403).");

  load.mockResolvedValueOnce(new Response("Feed the starter"));
  fireEvent.press(screen.getByText("Try again"));
  // Checked without waiting: the retry must return to the loading state at once.
  expect(screen.queryByText("Try again")).toBeNull();
  await screen.findByText("Feed the starter");
});

test.each([{ fileName: "lease.pdf", url: undefined }, { fileName: "novel.epub" }, { fileName: "letter.odt" }])(
  "%p can't be shown, and says so at once",
  (fields) => {
    show(fields);
    expect(screen.getByText("This file can't be shown here.")).toBeOnTheScreen();
  },
);

test("a file loads once it comes into view", async () => {
  const load = jest.spyOn(globalThis, "fetch").mockImplementation(async () => new Response("fn main() {}"));
  // Spying again on a mocked `fetch` can return the same mock, whose earlier calls would break the
  // next check.
  load.mockClear();
  show({ fileName: "main.rs" }, false);
  expect(load).not.toHaveBeenCalled();
  screen.rerender(<AttachmentPreview attachment={{ id: "a", type: "FILE", url: URL, fileName: "main.rs" }} isInView />);
  await screen.findByText("fn main() {}");
});
