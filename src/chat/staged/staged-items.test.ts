import { uploadChatAttachment, type ChatAttachment } from "@/api/attachments";
import { resetAccountStores } from "@/utils/stores";

import { localPreviewFor } from "./local-previews";
import { createStagedItems, type PendingImage } from "./staged-items";

jest.mock("@/api/attachments", () => ({ uploadChatAttachment: jest.fn() }));

type Attempt = {
  fileName: string;
  report?: (fraction: number) => void;
  succeed: (id: string) => Promise<void>;
  fail: () => Promise<void>;
};

/** The uploads under way, in the order in which they began. */
let attempts: Attempt[] = [];
let items: ReturnType<typeof createStagedItems>;

beforeEach(() => {
  attempts = [];
  items = createStagedItems("chat");
  jest.mocked(uploadChatAttachment).mockImplementation(({ fileName }, _chatId, report) => {
    const { promise, resolve, reject } = Promise.withResolvers<ChatAttachment>();
    const settled = async () => void (await promise.catch(() => {}));
    attempts.push({
      fileName,
      report,
      succeed: (id) => (resolve({ id, type: "IMAGE" }), settled()),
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
  const settled = staged().settleUploads(["b", "a"]);
  staged().reset();
  await attempts[1]!.fail();
  await attempts[0]!.succeed("1");
  await attempts[2]!.succeed("2");
  expect(attempts[2]!.fileName).toBe("b.jpg");
  await expect(settled).resolves.toMatchObject([{ id: "2" }, { id: "1" }]);
  expect(staged().uploads).toEqual({});
  expect(localPreviewFor("2")).toEqual({ uri: "file:b", ratio: 1.5 });
});

test("an item that the user removed is not sent, and nothing is uploaded again for another account", async () => {
  staged().addPending([photo("a"), photo("b")]);
  staged().remove("a");
  await expect(staged().settleUploads(["a"])).rejects.toThrow("An attachment went missing before it could be sent.");

  const settled = staged().settleUploads(["b"]);
  resetAccountStores();
  await attempts[1]!.fail();
  await expect(settled).rejects.toThrow("Image upload failed.");
  expect(attempts).toHaveLength(2);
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
