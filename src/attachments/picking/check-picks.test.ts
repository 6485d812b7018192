/*
 * Checks the limits on picked files and the two counts that feed them. The table runs checkPicks
 * against a chat that is empty except for what a case overrides, and compares the number of
 * accepted files and the notice. The later tests cover the type given to an accepted file, and
 * which sent and staged attachments count.
 */
import type { ChatAttachment } from "@/api/attachments";
import { insertMessages } from "@/chat/test-support";
import type { Delivery } from "@/chat/tree/conversation";
import { createTree, ROOT_ID } from "@/chat/tree/message-tree";

import { sentAttachmentCount, stagedAttachmentCount, checkPicks } from "./check-picks";

const MB = 1024 * 1024;
const file = (name: string, size = 1000, mimeType = "") => ({ name, size, mimeType, uri: `file:///${name}` });
const files = (count: number) => Array.from({ length: count }, (_, index) => file(`${index}.pdf`));
const none = { files: 0, images: 0 };
const full = { title: "Chats can hold a maximum of 10 files." };

// The sums decide the cases: 8 sent and 2 picked make 10, which fits, while 8 and 3 make 11, and
// then none is accepted. With 9 staged, one good PDF still fits, since the other two picks are
// refused before counting. For the video, 2 sent and 2 picked images make 4, over the limit of 3.
test.each([
  { name: "ten fit", picks: files(2), attachmentUse: { sent: { files: 8, images: 0 } }, accepted: 2 },
  {
    name: "eleven don't",
    picks: files(3),
    attachmentUse: { sent: { files: 8, images: 0 } },
    accepted: 0,
    refusal: full,
  },
  {
    name: "refused files don't count",
    picks: [...files(1), file("tool.exe"), file("huge.pdf", 51 * MB)],
    attachmentUse: { staged: { files: 9, images: 0 } },
    accepted: 1,
    refusal: { title: "Unsupported file type", message: expect.stringContaining("tool.exe. ") },
  },
  {
    name: "a full chat matters more than a wrong type",
    picks: [...files(1), file("tool.exe")],
    attachmentUse: { staged: { files: 10, images: 0 } },
    accepted: 0,
    refusal: full,
  },
  {
    name: "a video takes three images, also as documents",
    picks: [file("a.png"), file("b.jpg")],
    attachmentUse: { sent: { files: 2, images: 2 }, isVideoModel: true },
    accepted: 0,
    refusal: { title: "Maximum 3 images allowed for video generation." },
  },
  {
    name: "an image may have 10 MB, another file 50",
    picks: [file("a.png", 10 * MB), file("b.heic", 10 * MB + 1), file("c.pdf", 50 * MB), file("d.pdf", 50 * MB + 1)],
    accepted: 2,
    refusal: {
      title: "File too large",
      message: "These are over the size limit (10 MB for images, 50 MB for other files): b.heic, d.pdf.",
    },
  },
])("$name", ({ picks, attachmentUse, accepted, refusal }) => {
  // Cases without a refusal compare with undefined, so they also prove that no notice is given.
  const checked = checkPicks(picks, { sent: none, staged: none, isVideoModel: false, ...attachmentUse });
  expect(checked.accepted).toHaveLength(accepted);
  expect(checked.refusal).toEqual(refusal);
});

test("an accepted file gets the type that it is uploaded as", () => {
  // The generic type of the first file is replaced by one that follows from its name, despite the
  // capitals in the extension.
  const { accepted } = checkPicks([file("photo.HEIF", 1000, "application/octet-stream"), file("notes.md")], {
    sent: none,
    staged: none,
    isVideoModel: false,
  });
  expect(accepted.map(({ mimeType }) => mimeType)).toEqual(["image/heic", "text/markdown"]);
});

test("attachments of all branches count, but not those that failed to upload", () => {
  const attachment = (id: string, type: ChatAttachment["type"]) => ({ id, type }) as ChatAttachment;
  const prompt = (id: string, attachments: ChatAttachment[]) =>
    ({ id, role: "user", status: "SUCCESS", attachments }) as const;
  const photo = attachment("photo", "IMAGE");
  const first = insertMessages(createTree(), ROOT_ID, [prompt("first", [photo, attachment("file", "FILE")])]);
  // Both prompts hang from the root, so they are two branches. The photo is in each and counts
  // twice: 2 attachments and 1 make 3 files, 2 of them images.
  const edited = insertMessages(first, ROOT_ID, [prompt("edited", [photo])]);
  expect(sentAttachmentCount({ saved: edited, local: [] })).toEqual({ files: 3, images: 2 });

  const preview = { ...photo, gcsId: "" };
  const failed = (delivery: Delivery) => {
    const message = { ...edited.get("edited")!, id: "own", attachments: [photo, preview] };
    return sentAttachmentCount({ saved: edited, local: [{ delivery, prompt: message, answer: message, after: "" }] });
  };
  // The saved tree gives 3 files and 2 images. A waiting prompt adds both of its attachments, a
  // detached one adds just one of them.
  expect([failed("waiting"), failed("detached")]).toEqual([
    { files: 5, images: 4 },
    { files: 4, images: 3 },
  ]);

  const staged = (id: string, mimeType: string) => ({ id, mimeType, fileName: id, fileSize: 1, uri: id });
  // The failed upload d drops out, which leaves a, b and c. Of these a and b are images, though b
  // was staged as a file.
  expect(
    stagedAttachmentCount({
      images: [{ ...staged("a", "image/png"), width: 1, height: 1 }],
      files: [staged("b", "image/png"), staged("c", "text/plain"), staged("d", "image/png")],
      uploads: { d: { status: "failed", progress: null } },
    }),
  ).toEqual({ files: 3, images: 2 });
});
