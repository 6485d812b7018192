import { setImmediate } from "node:timers/promises";

import { uploadChatAttachment, type ChatAttachment } from "@/api/attachments";
import { fileExists } from "@/platform/media/upload-file";
import { resetAccountStores } from "@/utils/stores";

import { localPreviewFor, previewAttachment } from "./local-previews";
import { attachmentsOf, createStagedItems, type PendingImage } from "./staged-items";

jest.mock("@/api/attachments", () => ({
  ...jest.requireActual<object>("@/api/attachments"),
  uploadChatAttachment: jest.fn(),
}));
jest.mock("@/platform/media/upload-file", () => ({ fileExists: jest.fn() }));

type Attempt = {
  fileName: string;
  report?: (fraction: number) => void;
  succeed: (id: string) => Promise<unknown>;
  fail: () => Promise<unknown>;
};

/** The uploads under way, in the order in which they began. */
let attempts: Attempt[] = [];
let items: ReturnType<typeof createStagedItems>;

beforeEach(() => {
  jest.useFakeTimers();
  attempts = [];
  jest.mocked(fileExists).mockResolvedValue(true);
  items = createStagedItems("chat");
  jest.mocked(uploadChatAttachment).mockImplementation(({ fileName }, _chatId, report) => {
    const { promise, resolve, reject } = Promise.withResolvers<ChatAttachment>();
    const settled = () => setImmediate();
    attempts.push({
      fileName,
      report,
      succeed: (id) => (resolve(server(id)), settled()),
      fail: () => (reject(new Error("Image upload failed.")), settled()),
    });
    return promise;
  });
});

const photo = (id: string, width = 0, height = 0): PendingImage => ({
  id,
  fileName: `${id}.jpg`,
  fileSize: 0,
  mimeType: "image/jpeg",
  uri: `file:${id}`,
  width,
  height,
});
const preview = (id: string) => previewAttachment(photo(id));
const server = (id: string): ChatAttachment => ({ id, type: "IMAGE", mimeType: "image/jpeg", gcsId: id });
const staged = () => items.getState();
const stagedNames = () => [...staged().images, ...staged().files].map(({ fileName }) => fileName);

test("photos and files upload at once, each followed in whole percent", async () => {
  staged().addPending([photo("a", 300, 200), photo("b")]);
  staged().addPending([photo("a")]);
  staged().addFiles([{ name: "c.pdf", uri: "file:c" }]);
  expect(attempts.map(({ fileName }) => fileName)).toEqual(["a.jpg", "b.jpg", "c.pdf"]);
  expect(staged().files).toMatchObject([{ fileSize: 0, mimeType: "application/octet-stream" }]);

  attempts[0]!.report?.(0.123);
  const before = staged();
  attempts[0]!.report?.(0.124);
  expect(staged()).toBe(before);
  await attempts[1]!.fail();
  expect(staged().uploads).toMatchObject({
    a: { status: "uploading", progress: 0.12 },
    b: { status: "failed", progress: null },
  });
  await attempts[0]!.succeed("server-a");
  expect(staged().uploads.a).toEqual({ status: "uploaded", progress: 1 });
  expect(localPreviewFor("server-a")).toEqual({ uri: "file:a", ratio: 1.5 });
});

test("sent items keep uploading, and one that failed is tried once more", async () => {
  staged().addPending([photo("a"), photo("b", 300, 200)]);
  staged().takeAll();
  const settled = staged().settleUploads([preview("b"), server("0"), preview("a")]);
  await attempts[1]!.fail();
  await attempts[0]!.succeed("1");
  await attempts[2]!.succeed("2");
  expect(attempts[2]!.fileName).toBe("b.jpg");
  await expect(settled).resolves.toMatchObject([{ id: "2" }, { id: "0" }, { id: "1" }]);
  expect(staged().uploads).toEqual({});
  expect(localPreviewFor("2")).toEqual({ uri: "file:b", ratio: 1.5 });
});

test("an upload that ended with the app begins anew, and a file that is gone says so", async () => {
  const settled = staged().settleUploads([preview("a")]);
  await attempts[0]!.succeed("1");
  await expect(settled).resolves.toMatchObject([{ id: "1" }]);

  jest.mocked(fileExists).mockResolvedValue(false);
  const settling = staged().settleUploads([preview("b")]);
  const failure = expect(settling).rejects.toThrow("An attachment went missing before it could be sent.");
  await attempts[1]!.fail();
  await attempts[2]!.fail();
  await failure;
});

test("nothing is uploaded again for another account", async () => {
  staged().addPending([photo("b")]);
  const failure = expect(staged().settleUploads([preview("b")])).rejects.toThrow("Image upload failed.");
  resetAccountStores();
  await attempts[0]!.fail();
  await failure;
  expect(attempts).toHaveLength(1);
});

test("an upload that stands still for half a minute is tried once more, and then fails", async () => {
  staged().addPending([photo("a")]);
  const settled = staged().settleUploads([preview("a")]);
  const failure = expect(settled).rejects.toThrow("timed out");
  await jest.advanceTimersByTimeAsync(20_000);
  attempts[0]!.report?.(0.1);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(attempts).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(attempts).toHaveLength(2);
  await jest.advanceTimersByTimeAsync(30_000);
  await failure;
});

test("what was taken can be put back, and only what wasn't uploaded goes up again", async () => {
  staged().addPending([photo("a"), photo("b")]);
  staged().addFiles([{ name: "c.pdf", uri: "file:c", mimeType: "application/pdf" }]);
  await attempts[0]!.succeed("1");
  const taken = attachmentsOf(staged());
  expect(taken.map(({ id, gcsId }) => gcsId ?? id)).toEqual(["1", "", ""]);
  items = createStagedItems("chat");
  staged().putBack(JSON.parse(JSON.stringify(taken)), { id: "trip", label: "Trip" });
  expect(attempts.slice(3).map(({ fileName }) => fileName)).toEqual(["b.jpg", "c.pdf"]);
  expect(staged()).toMatchObject({ images: [{ uri: "file:a" }, { uri: "file:b" }], files: [{ uri: "file:c" }] });
  expect(staged().chatRef?.label).toBe("Trip");
});

test("only the first images stay for a video", () => {
  staged().addPending([photo("a"), photo("b")]);
  staged().addFiles([
    { name: "c.png", mimeType: "image/png", uri: "file:c" },
    { name: "d.pdf", mimeType: "application/pdf", uri: "file:d" },
    { name: "e.png", mimeType: "image/png", uri: "file:e" },
  ]);
  staged().keepFirstImages(3);
  expect(stagedNames()).toEqual(["a.jpg", "b.jpg", "c.png", "d.pdf"]);
  expect(Object.keys(staged().uploads)).toHaveLength(4);
});
