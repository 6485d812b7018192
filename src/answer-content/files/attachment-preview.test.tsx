import { fireEvent, render, screen } from "@testing-library/react-native";

import type { Attachment } from "@/api/attachments";

import { AttachmentPreview } from "./attachment-preview";

jest.mock("@/platform/app-check", () => ({}));
jest.mock("@/api/session/auth-service", () => ({}));

const URL = "https://a.example/file";
const show = (fields: Partial<Attachment>) =>
  render(<AttachmentPreview attachment={{ id: "a", type: "FILE", url: URL, ...fields }} />);

test("a file that can't be loaded can be tried again", async () => {
  const load = jest.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response("", { status: 403 }));
  show({ fileName: "notes.txt" });
  await screen.findByText("Couldn't load this file (403).");

  load.mockResolvedValueOnce(new Response("Feed the starter"));
  fireEvent.press(screen.getByText("Try again"));
  expect(screen.queryByText("Try again")).toBeNull();
  await screen.findByText("Feed the starter");
});

test("a document without an address says so at once", () => {
  show({ fileName: "lease.pdf", url: undefined });
  expect(screen.getByText("This file can't be shown here.")).toBeOnTheScreen();
});
