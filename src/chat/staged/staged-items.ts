import { createStore } from "zustand/vanilla";

import {
  isZephalImageAttachment,
  uploadChatAttachment,
  type ChatAttachment,
  type PickedImage,
} from "@/api/attachments";
import { TimeoutError, UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { randomUUID } from "@/platform/device/random-uuid";
import { fileExists } from "@/platform/media/upload-file";
import { currentAccount } from "@/utils/stores";

import type { ChatRef } from "../refs/chat-refs";
import { isPreviewAttachment, localPreviewFor, previewAttachment, rememberPreview } from "./local-previews";

type PendingItem = {
  id: string;
  fileName: string;
  /** In bytes; 0 if it is unknown. */
  fileSize: number;
  mimeType: string;
  /** The address of the local file or, if it was uploaded earlier, of the one on the server. */
  uri: string;
  /** The server's record of the file, once it is uploaded. */
  attachment?: ChatAttachment;
};

/** A photo staged in the composer. Width and height are 0 if they are unknown. */
export type PendingImage = {
  width: number;
  height: number;
} & PendingItem;

export type PendingFile = PendingItem;

export type UploadState = {
  status: "uploading" | "uploaded" | "failed";
  /** From 0 to 1 in steps of 0.01; null until it is known. */
  progress: number | null;
};

export type PickedDocument = {
  name: string;
  size?: number;
  mimeType?: string;
  uri: string;
};

export type StagedItems = {
  chatRef: ChatRef | null;
  images: PendingImage[];
  files: PendingFile[];
  /** By the staged item's id. */
  uploads: Readonly<Record<string, UploadState>>;
};

type StagedItemsState = {
  setChatRef: (chatRef: ChatRef | null) => void;
  /** Stages photos and starts their uploads. */
  addPending: (images: PendingImage[]) => void;
  addFiles: (documents: PickedDocument[]) => void;
  /** Stages the attachments of an unsent prompt again, and starts the uploads that had not ended. */
  putBack: (attachments: readonly ChatAttachment[], chatRef?: ChatRef) => void;
  /** Empties the composer after its items were added to a prompt. Their uploads go on, for `settleUploads`. */
  takeAll: () => void;
  /** Removes one item with its upload. */
  remove: (id: string) => void;
  /** Removes all images but the first ones. Photos count before image files. */
  keepFirstImages: (count: number) => void;
  /**
   * Waits for the uploads of a prompt, and returns its attachments without previews. A failed upload is tried once
   * more. One that has ended because the app or the chat was closed starts again from the local file.
   */
  settleUploads: (attachments: readonly ChatAttachment[]) => Promise<ChatAttachment[]>;
} & StagedItems;

type Upload = {
  input: PickedImage;
  /** The latest attempt. */
  attempt: Promise<ChatAttachment>;
};

const NO_ITEMS: StagedItems = { chatRef: null, images: [], files: [], uploads: {} };

/** Converts staged items to the attachments of a prompt. */
export const attachmentsOf = ({ images, files }: Pick<StagedItems, "images" | "files">): ChatAttachment[] =>
  [...images, ...files].map((item) => item.attachment ?? previewAttachment(item));

/** Converts an attachment back to a staged item. */
function itemOf(attachment: ChatAttachment): PendingItem {
  const { id, url = "", fileName = "", metadata } = attachment;
  const isUploaded = !isPreviewAttachment(attachment);
  return {
    id,
    fileName,
    fileSize: metadata?.size ?? 0,
    mimeType: attachment.mimeType ?? (isZephalImageAttachment(attachment) ? "image/jpeg" : "application/octet-stream"),
    uri: localPreviewFor(id)?.uri ?? url,
    attachment: isUploaded ? attachment : undefined,
  };
}

const STALL_MS = 30_000;

/** Rejects if the work makes no progress for a while. The work has to call `onProgress`. */
function rejectIfStalled<Result>(work: (onProgress: () => void) => Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<Result>((resolve, reject) => {
    function onProgress() {
      clearTimeout(timer);
      timer = setTimeout(() => reject(new TimeoutError()), STALL_MS);
    }
    onProgress();
    work(onProgress).then(resolve, reject);
  }).finally(() => clearTimeout(timer));
}

const isImageFile = ({ mimeType }: PendingFile) => mimeType.startsWith("image/");

/** The attachments of a chat's next prompt. Uploads start at once, so that most are done when the prompt is sent. */
export const createStagedItems = (chatId: string) =>
  createStore<StagedItemsState>()((set, get) => {
    /** By the staged item's id. An upload goes on when its item leaves the composer with a prompt. */
    const running = new Map<string, Upload>();

    const updateUpload = (id: string, patch: Partial<UploadState>) => {
      const { uploads } = get();
      const before = uploads[id];
      if (!before) return;
      const after = { ...before, ...patch };
      if (after.status === before.status && after.progress === before.progress) return;
      set({ uploads: { ...uploads, [id]: after } });
    };

    async function upload(input: PickedImage, onProgress?: (fraction: number) => void): Promise<ChatAttachment> {
      const attachment = await rejectIfStalled((resetTimeout) =>
        uploadChatAttachment(input, chatId, (fraction) => {
          resetTimeout();
          onProgress?.(fraction);
        }),
      );
      const { uri, width, height } = input;
      rememberPreview(attachment.id, { uri, ratio: width && height ? width / height : undefined });
      return attachment;
    }

    const startUpload = (item: PendingFile | PendingImage) => {
      const { id, fileName, mimeType, uri } = item;
      const size = "width" in item ? { width: item.width, height: item.height } : undefined;
      const input = { fileName, mimeType, uri, ...size };
      const attempt = upload(input, (fraction) => updateUpload(id, { progress: Math.round(fraction * 100) / 100 }));
      running.set(id, { input, attempt });
      attempt.then(
        (attachment) => {
          updateUpload(id, { progress: 1, status: "uploaded" });
          setAttachment(id, attachment);
        },
        () => updateUpload(id, { status: "failed" }),
      );
    };

    function setAttachment(id: string, attachment: ChatAttachment) {
      const { images, files } = get();
      const update = <Item extends PendingItem>(items: Item[]) =>
        items.some((item) => item.id === id)
          ? items.map((item) => (item.id === id ? { ...item, attachment } : item))
          : items;
      set({ images: update(images), files: update(files) });
    }

    const startUploads = (items: readonly (PendingFile | PendingImage)[]) => {
      items.forEach(startUpload);
      const started = items.map(({ id }): [string, UploadState] => [id, { status: "uploading", progress: null }]);
      return { ...get().uploads, ...Object.fromEntries(started) };
    };

    const removeItems = (ids: readonly string[]) => {
      if (ids.length === 0) return;
      for (const id of ids) running.delete(id);
      const stays = ({ id }: PendingItem) => !ids.includes(id);
      const { images, files, uploads } = get();
      set({
        images: images.filter(stays),
        files: files.filter(stays),
        uploads: Object.fromEntries(Object.entries(uploads).filter(([id]) => !ids.includes(id))),
      });
    };

    async function settleUpload(preview: ChatAttachment): Promise<ChatAttachment> {
      const { id } = preview;
      const owner = currentAccount();
      if (!running.has(id)) startUpload(itemOf(preview));
      const started = running.get(id)!;
      try {
        return await started.attempt;
      } catch (failure) {
        if (currentAccount() !== owner) throw failure;
        const attempt = upload(started.input);
        running.set(id, { ...started, attempt });
        return await attempt.catch(async (cause) => {
          if (await fileExists(started.input.uri)) throw cause;
          throw new UserFacingError(t("composer.attachmentMissing"), { cause });
        });
      }
    }

    return {
      ...NO_ITEMS,
      setChatRef: (chatRef) => set({ chatRef }),
      addPending: (picked) => {
        const { images } = get();
        const added = picked.filter(({ id }) => !images.some((image) => image.id === id));
        if (added.length > 0) set({ images: [...images, ...added], uploads: startUploads(added) });
      },
      addFiles: (documents) => {
        const added = documents.map(({ name, size = 0, mimeType = "application/octet-stream", uri }) => ({
          id: randomUUID(),
          fileName: name,
          fileSize: size,
          mimeType,
          uri,
        }));
        if (added.length > 0) set({ files: [...get().files, ...added], uploads: startUploads(added) });
      },
      putBack: (attachments, chatRef) => {
        const items = attachments.map(itemOf);
        const images = items.filter(isImageFile).map((item) => ({ ...item, width: 0, height: 0 }));
        const files = items.filter((item) => !isImageFile(item));
        set({
          chatRef: chatRef ?? null,
          images,
          files,
          uploads: startUploads(items.filter(({ attachment }) => !attachment)),
        });
      },
      takeAll: () => set(NO_ITEMS),
      remove: (id) => removeItems([id]),
      keepFirstImages: (count) => {
        const { images, files } = get();
        removeItems([...images, ...files.filter(isImageFile)].slice(count).map(({ id }) => id));
      },
      settleUploads: (attachments) =>
        Promise.all(
          attachments.map((attachment) => (isPreviewAttachment(attachment) ? settleUpload(attachment) : attachment)),
        ),
    };
  });

export type StagedItemsStore = ReturnType<typeof createStagedItems>;
