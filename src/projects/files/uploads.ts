import { normalisePickedImage, uploadAttachment, type UploadedFile, type UploadStatus } from "@/api/attachments";
import { describeRefusal } from "@/design/dialogs/show-failure";
import { t } from "@/i18n";
import { pickFiles, pickPhotos, type PickedFile, type PickedPhoto } from "@/platform/media/pickers";
import { randomUUID } from "@/platform/device/random-uuid";
import { logger } from "@/utils/logger";
import { ownValue } from "@/utils/own-value";
import { accountStore, currentAccount } from "@/utils/stores";

/** A file on its way into the vault or a project. */
export type LibraryUpload = UploadedFile & UploadStatus & { picked: PickedFile | PickedPhoto };

type Target = {
  /** Undefined for the vault. */
  projectId?: string;
  /** Loads the stored files again: a new one is among them, or the user may no longer add any. */
  onSettled: () => Promise<unknown>;
};

const FILE_TYPES = ["application/*", "image/*", "text/*"];
/** The loss can't be seen, and the photos take up much less of the user's storage. */
const PHOTO_QUALITY = 0.9;
const NONE: readonly LibraryUpload[] = [];

/** By project id or "vault". Kept outside the screen, so that a failed upload still shows when the user comes back. */
const useUploads = accountStore<Readonly<Record<string, readonly LibraryUpload[]>>>()(() => ({}));

export function useAttachmentUploads({ projectId, onSettled }: Target) {
  const library = projectId ?? "vault";
  const pending = useUploads((uploads) => ownValue(uploads, library)) ?? NONE;

  const change = (edit: (uploads: readonly LibraryUpload[]) => readonly LibraryUpload[]) =>
    useUploads.setState((uploads) => ({ [library]: edit(ownValue(uploads, library) ?? NONE) }));
  const remove = ({ id }: LibraryUpload) => change((uploads) => uploads.filter((upload) => upload.id !== id));
  const update = (id: string, changes: Partial<LibraryUpload>) =>
    change((uploads) => uploads.map((upload) => (upload.id === id ? { ...upload, ...changes } : upload)));

  /** Prepares a photo again at each try, since the server may have refused the file as it was. */
  async function send(upload: LibraryUpload): Promise<void> {
    const { id, picked } = upload;
    const owner = currentAccount();
    let isUploaded = false;
    try {
      const file = { fileName: picked.name, mimeType: picked.mimeType, uri: picked.uri };
      const ready = "width" in picked ? await normalisePickedImage({ ...picked, ...file }) : file;
      // The file must not end up with the next user.
      if (currentAccount() !== owner) return;
      const { fileName, mimeType, uri } = ready;
      update(id, { fileName, mimeType, uri });
      await uploadAttachment({ id, fileName, mimeType, uri }, { projectId }, (status) => update(id, status));
      isUploaded = true;
    } catch (failure) {
      const reason = describeRefusal(failure);
      update(id, { status: "failed", error: reason === t("errors.generic") ? undefined : reason });
    }
    // What became of the upload stays true, even if the list can't be loaded again.
    await onSettled().catch((failure: unknown) => logger.error(failure, "ERROR/LIBRARY/REFRESH_FAILED"));
    if (isUploaded) remove(upload);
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
