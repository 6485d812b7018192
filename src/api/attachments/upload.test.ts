/*
 * Runs both kinds of upload against a fake backend, storage and image encoder. An upload asks for
 * a signed URL, sends the file there and then registers it, and the mocks record what reaches the
 * last two steps. Tests steer the mocks by changing the shared mockBackend and mockStorage objects
 * before they start an upload. Those objects are reset before each test, so no test depends on an
 * earlier one.
 */
import type { FileUpload } from "@/platform/media/upload-file";
import { resetAccountStores } from "@/utils/stores";

import type { AttachmentType } from "./attachment";
import { uploadAttachment, uploadChatAttachment } from "./upload";

/**
 * The type and name differ from those of the test files, so an assertion can tell the signed
 * values from the file's own.
 */
const mockSignedUrl = { url: "https://storage.test/put", contentType: "application/signed", fileName: "stored-name" };
const mockBackend = { signs: true, registersAs: undefined as AttachmentType | undefined };
const mockStorage = { status: 200, size: 1, reports: [] as [sent: number, total: number][] };
const mockRegister = jest.fn();
const mockPut = jest.fn();
const mockReencode = jest.fn();

// Jest moves these calls above the imports and lets a factory use outer variables only if their
// names begin with "mock". The constants are read when a mocked function runs, by which time they
// have their values.
jest.mock("../operations", () => ({
  // The URL is stored under the id of the request, because the upload looks it up by that id.
  // Without signing the map is empty and the lookup gives undefined.
  postV1UserGetPresignedUrl: async ({ body }: { body: { files: { id: string }[] } }) => ({
    data: { data: { signedUrls: mockBackend.signs ? { [body.files[0]!.id]: mockSignedUrl } : {} } },
  }),
  postV2UserUpload: async ({ body }: { body: { attachment: { type: string } } }) => {
    mockRegister(body);
    const { attachment } = body;
    return { data: { data: { attachment: { ...attachment, type: mockBackend.registersAs ?? attachment.type } } } };
  },
}));
jest.mock("@/platform/media/reencode-image", () => ({
  reencodeImage: async () => {
    mockReencode();
    return "file:///a.jpg";
  },
}));
jest.mock("@/platform/media/upload-file", () => ({
  fileSize: async () => 1,
  uploadFile: async ({ onProgress, checkSize, ...sent }: FileUpload) => {
    // Runs before the put is recorded, so a size that is refused here never counts as sent.
    // Uploads to the vault or a project pass no check.
    checkSize?.(mockStorage.size);
    mockPut(sent);
    for (const [bytes, total] of mockStorage.reports) onProgress(bytes, total);
    return mockStorage.status;
  },
}));

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations.
  jest.clearAllMocks();
  Object.assign(mockBackend, { signs: true, registersAs: undefined });
  Object.assign(mockStorage, { status: 200, size: 1, reports: [] });
});

const pdf = { id: "7", fileName: "a.pdf", mimeType: "application/pdf", uri: "file:///a.pdf" };
const png = { id: "7", fileName: "a.png", mimeType: "image/png", uri: "file:///a.png" };

test("an upload reports each step and whole percents", async () => {
  // A total of 0 is skipped, as it would give no valid percentage. 1 of 8 is 12.5 percent, which
  // rounds to 13.
  mockStorage.reports = [
    [0, 0],
    [1, 8],
    [8, 8],
  ];
  const statuses: string[] = [];
  await uploadAttachment(pdf, {}, ({ status, uploadProgress }) => statuses.push(`${status} ${uploadProgress}`));
  expect(statuses).toEqual(["gettingPresignedUrl 0", "uploading 0", "uploading 13", "uploading 100", "processing 100"]);
});

// An empty project id counts as none: the type gets the GLOBAL_ prefix and the body has no
// projectId.
test.each([
  ["a file of the vault", pdf, undefined, "GLOBAL_FILE"],
  ["a photo of the vault", png, "", "GLOBAL_IMAGE"],
  ["a photo of a project", png, "p1", "IMAGE"],
])("%s is uploaded with the type of its signed URL and registered with its own", async (_, file, projectId, type) => {
  await uploadAttachment(file, { projectId }, () => {});
  expect(mockPut).toHaveBeenCalledWith({ uri: file.uri, url: mockSignedUrl.url, mimeType: "application/signed" });
  const { id, fileName, mimeType } = file;
  const attachment = { id, fileName, mimeType, type, url: mockSignedUrl.url, gcsId: "stored-name" };
  expect(mockRegister).toHaveBeenCalledWith({ attachment, language: "ENGLISH", ...(projectId && { projectId }) });
});

// 1 of 4 bytes becomes 25 percent and then the fraction 0.25. Both uploads start from the same
// file with id "7", yet each is registered under a random id of its own.
test("a chat's photo is registered for the chat, each time under a new id", async () => {
  mockStorage.reports = [[1, 4]];
  const fractions: number[] = [];
  const first = await uploadChatAttachment(png, "c1", (fraction) => fractions.push(fraction));
  const second = await uploadChatAttachment(png, "c1");
  expect(fractions).toEqual([0.25]);
  expect(first).toMatchObject({ type: "IMAGE", gcsId: "stored-name" });
  expect(second.id).not.toBe(first.id);
  expect(mockRegister.mock.calls[0][0]).toMatchObject({ chatId: "c1", backgroundTask: true });
});

test("a photo of a refused type isn't sent", async () => {
  await expect(uploadChatAttachment({ ...png, fileName: "a.gif", mimeType: "image/gif" }, "c1")).rejects.toThrow(
    "Files with .gif extension are not supported.",
  );
  expect(mockPut).not.toHaveBeenCalled();
});

// The size error is meant for the user and passes through unchanged, while the storage's 403 is
// replaced by a general text. LINK is a valid attachment type, but not one that a chat message can
// have.
test.each([
  ["no address", () => (mockBackend.signs = false), "Zephal did not return a file upload URL."],
  ["a size that the picker hasn't reported", () => (mockStorage.size = 52_428_801), "50 MB for other files): a.pdf."],
  ["a refusal by the storage", () => (mockStorage.status = 403), "File upload failed."],
  [
    "a response that is no chat attachment",
    () => (mockBackend.registersAs = "LINK"),
    "Zephal returned an unexpected attachment for a file upload.",
  ],
])("a chat's upload fails on %s", async (_, arrange, message) => {
  arrange();
  await expect(uploadChatAttachment(pdf, "c1")).rejects.toThrow(message);
});

// Unlike a chat's upload, this one lets the error with the status through.
test("an upload to the vault fails when the storage refuses it", async () => {
  mockStorage.status = 403;
  await expect(uploadAttachment(pdf, {}, () => {})).rejects.toThrow("Upload failed (403).");
  expect(mockRegister).not.toHaveBeenCalled();
});

test.each([
  { name: "sent", file: pdf, step: mockPut },
  { name: "made smaller", file: { ...png, mimeType: "image/heic" }, step: mockReencode },
])("a file is not registered for the next user who comes while it is $name", async ({ file, step }) => {
  // Resets the account in the middle of the step. The account check was created when the upload
  // began, so it fails just before the registration, even though the file itself may already have
  // been sent.
  step.mockImplementationOnce(resetAccountStores);
  const upload = uploadChatAttachment(file, "c1");
  await expect(upload).rejects.toThrow("Your session has expired. Please sign in again.");
  expect(mockRegister).not.toHaveBeenCalled();
});
