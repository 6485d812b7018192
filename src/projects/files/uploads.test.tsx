/*
 * Tests the upload hook with the pickers and the API calls mocked, so no real file is picked or
 * sent. One test follows a photo through being made smaller and uploaded, with or without a
 * sign-out in between. The other follows a refused file until it is removed.
 */
import { act, renderHook } from "@testing-library/react-native";

import { normalisePickedImage, uploadAttachment } from "@/api/attachments";
import { pickFiles, pickPhotos } from "@/platform/media/pickers";
import { resetAccountStores } from "@/utils/stores";

import { useAttachmentUploads } from "./uploads";

// Jest moves these calls above the imports, so the hook already receives the mocks when it is
// loaded.
jest.mock("@/api/attachments", () => ({ normalisePickedImage: jest.fn(), uploadAttachment: jest.fn() }));
jest.mock("@/platform/media/pickers", () => ({ pickFiles: jest.fn(), pickPhotos: jest.fn() }));

const PHOTO = { name: "tide.heic", mimeType: "image/heic", uri: "file:///tide.heic", width: 30, height: 20 };

test.each([
  { name: "goes up", signOut: () => {}, uploads: 1 },
  { name: "does not go to the next user after a sign-out", signOut: resetAccountStores, uploads: 0 },
])("a photo that had to be made smaller $name", async ({ signOut, uploads }) => {
  // The rows share one mock, so the upload of the first row would otherwise be counted in the
  // second.
  jest.mocked(uploadAttachment).mockClear();
  jest.mocked(pickPhotos).mockResolvedValue([PHOTO as never]);
  // Signs out while the photo is being prepared, that is after picking and before the upload would
  // start.
  jest.mocked(normalisePickedImage).mockImplementation(async (photo) => {
    signOut();
    return photo;
  });
  const { result } = renderHook(() => useAttachmentUploads({ onSettled: async () => {} }));
  await act(() => result.current.pickPhoto());
  expect(uploadAttachment).toHaveBeenCalledTimes(uploads);
});

test("an upload that the server refuses can be removed, and the user's rights are loaded again", async () => {
  jest
    .mocked(pickFiles)
    .mockResolvedValue([{ name: "film.mov", mimeType: "video/quicktime", uri: "file:///film.mov", size: 9 }]);
  jest.mocked(uploadAttachment).mockRejectedValue(new Error("Too large"));
  const loadAgain = jest.fn(async () => {});
  const { result } = renderHook(() => useAttachmentUploads({ onSettled: loadAgain }));
  await act(() => result.current.pickFile());
  // `onSettled` has to run after a failure too, and only once.
  expect(loadAgain).toHaveBeenCalledTimes(1);
  // The failed upload stays in the list, which is what makes removing it possible.
  const [refused] = result.current.pending;
  expect(refused).toMatchObject({ fileName: "film.mov", status: "failed" });
  act(() => result.current.remove(refused!));
  expect(result.current.pending).toEqual([]);
});
