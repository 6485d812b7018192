import { normalisePickedImage, uploadAttachment, type UploadedFile, type UploadStatus } from "@/api/attachments";
import { describeRefusal } from "@/design/dialogs/show-failure";
import { pickFiles, pickPhotos, type PickedFile, type PickedPhoto } from "@/platform/media/pickers";
import { randomUUID } from "@/platform/device/random-uuid";
import { logger } from "@/utils/logger";
import { ownValue } from "@/utils/own-value";
import { accountStore, currentAccount } from "@/utils/stores";

/** A file on its way into the vault or a project. */
export type LibraryUpload = UploadedFile & UploadStatus & { picked: PickedFile | PickedPhoto };

type Target = {
  /** Without one, the vault. */
  projectId?: string;
  /** Loads the stored files again, the new one among them. */
  onUploaded: () => Promise<unknown>;
};

const FILE_TYPES = ["application/*", "image/*", "text/*"];
/** Nobody sees the difference, and the photos take up much less of the allowance. */
const PHOTO_QUALITY = 0.9;
const NONE: readonly LibraryUpload[] = [];

/** By project, in the order in which they were added. They outlive the screen, so that a failure is still told later. */
const useUploads = accountStore<Readonly<Record<string, readonly LibraryUpload[]>>>()(() => ({}));

export function useAttachmentUploads({ projectId, onUploaded }: Target) {
  const place = projectId ?? "vault";
  const pending = useUploads((uploads) => ownValue(uploads, place)) ?? NONE;

  const change = (edit: (uploads: readonly LibraryUpload[]) => readonly LibraryUpload[]) =>
    useUploads.setState((uploads) => ({ [place]: edit(ownValue(uploads, place) ?? NONE) }));
  const remove = ({ id }: LibraryUpload) => change((uploads) => uploads.filter((upload) => upload.id !== id));
  const update = (id: string, news: Partial<LibraryUpload>) =>
    change((uploads) => uploads.map((upload) => (upload.id === id ? { ...upload, ...news } : upload)));

  /** Each try prepares a photo anew, since the server may have refused the file as it was. */
  async function send(upload: LibraryUpload): Promise<void> {
    const { id, picked } = upload;
    const owner = currentAccount();
    try {
      const file = { fileName: picked.name, mimeType: picked.mimeType, uri: picked.uri };
      const ready = "width" in picked ? await normalisePickedImage({ ...picked, ...file }) : file;
      // The file must not end up with the next user.
      if (currentAccount() !== owner) return;
      const { fileName, mimeType, uri } = ready;
      update(id, { fileName, mimeType, uri });
      await uploadAttachment({ id, fileName, mimeType, uri }, { projectId }, (status) => update(id, status));
    } catch (failure) {
      update(id, { status: "failed", error: describeRefusal(failure) });
      return;
    }
    // The server has the file, whatever becomes of the list.
    await onUploaded().catch((failure: unknown) => logger.error(failure, "ERROR/LIBRARY/REFRESH_FAILED"));
    remove(upload);
  }

  function add(picked: PickedFile | PickedPhoto | undefined): void {
    if (!picked) return;
    const upload: LibraryUpload = {
      id: randomUUID(),
      fileName: picked.name,
      mimeType: picked.mimeType,
      uri: picked.uri,
      picked,
      status: "gettingPresignedUrl",
      uploadProgress: 0,
    };
    change((uploads) => [...uploads, upload]);
    void send(upload);
  }

  const pickWith = (pick: () => Promise<(PickedFile | PickedPhoto)[]>) => async () => {
    try {
      add((await pick())[0]);
    } catch (failure) {
      logger.error(failure, "ERROR/LIBRARY/PICKER_FAILED");
    }
  };

  return {
    pending,
    isUploading: pending.some(({ status }) => status !== "failed"),
    pickPhoto: pickWith(() => pickPhotos({ multiple: false, quality: PHOTO_QUALITY })),
    pickFile: pickWith(() => pickFiles({ type: FILE_TYPES, multiple: false })),
    remove,
    retry(upload: LibraryUpload): void {
      update(upload.id, { status: "gettingPresignedUrl", uploadProgress: 0, error: undefined });
      void send(upload);
    },
  };
}

export type AttachmentUploads = ReturnType<typeof useAttachmentUploads>;
