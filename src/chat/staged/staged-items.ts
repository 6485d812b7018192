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
  /** In bytes; 0 when the picker didn't tell. */
  fileSize: number;
  mimeType: string;
  /** The local file; of one that went up earlier maybe its address on the web. */
  uri: string;
  /** What the server has made of it, once it is uploaded. */
  attachment?: ChatAttachment;
};

/** A photo staged in the composer. Width and height are 0 when the picker didn't tell. */
export type PendingImage = {
  width: number;
  height: number;
} & PendingItem;

export type PendingFile = PendingItem;

export type UploadState = {
  status: "uploading" | "uploaded" | "failed";
  /** From 0 to 1 in hundredths; null until something is known. */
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
  /** Stages what was taken before. Uploads that never ended begin anew from the file's address. */
  putBack: (attachments: readonly ChatAttachment[], chatRef?: ChatRef) => void;
  /** Hands everything over to a prompt: the uploads go on, for `settleUploads`. */
  takeAll: () => void;
  /** Drops one item with its upload. */
  remove: (id: string) => void;
  /** Drops all images after the first ones, photos before image files. */
  keepFirstImages: (count: number) => void;
  /**
   * Waits for the uploads of a prompt, and gives its attachments with these in the place of their previews. One that
   * failed is tried once more. One that ended with the app, or with the stay in a chat, begins anew from the file's
   * address.
   */
  settleUploads: (attachments: readonly ChatAttachment[]) => Promise<ChatAttachment[]>;
  reset: () => void;
} & StagedItems;

type Upload = {
  input: PickedImage;
  /** The latest attempt. */
  attempt: Promise<ChatAttachment>;
};

const NOTHING: StagedItems = { chatRef: null, images: [], files: [], uploads: {} };

/** The staged items as a prompt holds them. */
export const attachmentsOf = ({ images, files }: Pick<StagedItems, "images" | "files">): ChatAttachment[] =>
  [...images, ...files].map((item) => item.attachment ?? previewAttachment(item));

/** The reverse: an attachment as it can be staged. */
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

/** Ends the wait for work that hangs without a sign of it. It is told of each move. */
function rejectIfStalled<Result>(work: (onMove: () => void) => Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return new Promise<Result>((resolve, reject) => {
    function onMove() {
      clearTimeout(timer);
      timer = setTimeout(() => reject(new TimeoutError()), STALL_MS);
    }
    onMove();
    work(onMove).then(resolve, reject);
  }).finally(() => clearTimeout(timer));
}

const isImageFile = ({ mimeType }: PendingFile) => mimeType.startsWith("image/");

/** What the user adds to the next prompt of a chat. Uploads begin at once, so that most are done when it is sent. */
export const createStagedItems = (chatId: string) =>
  createStore<StagedItemsState>()((set, get) => {
    /** By the staged item's id. An upload outlives its item's stay in the composer. */
    const running = new Map<string, Upload>();

    const patchUpload = (id: string, patch: Partial<UploadState>) => {
      const { uploads } = get();
      const before = uploads[id];
      if (!before) return;
      const after = { ...before, ...patch };
      if (after.status === before.status && after.progress === before.progress) return;
      set({ uploads: { ...uploads, [id]: after } });
    };

    async function upload(input: PickedImage, onProgress?: (fraction: number) => void): Promise<ChatAttachment> {
      const attachment = await rejectIfStalled((onMove) =>
        uploadChatAttachment(input, chatId, (fraction) => {
          onMove();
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
      const attempt = upload(input, (fraction) => patchUpload(id, { progress: Math.round(fraction * 100) / 100 }));
      running.set(id, { input, attempt });
      attempt.then(
        (attachment) => {
          patchUpload(id, { progress: 1, status: "uploaded" });
          noteUploaded(id, attachment);
        },
        () => patchUpload(id, { status: "failed" }),
      );
    };

    function noteUploaded(id: string, attachment: ChatAttachment) {
      const { images, files } = get();
      const note = <Item extends PendingItem>(items: Item[]) =>
        items.some((item) => item.id === id)
          ? items.map((item) => (item.id === id ? { ...item, attachment } : item))
          : items;
      set({ images: note(images), files: note(files) });
    }

    const startUploads = (items: readonly (PendingFile | PendingImage)[]) => {
      items.forEach(startUpload);
      const begun = items.map(({ id }): [string, UploadState] => [id, { status: "uploading", progress: null }]);
      return { ...get().uploads, ...Object.fromEntries(begun) };
    };

    const drop = (ids: readonly string[]) => {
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
      const begun = running.get(id)!;
      try {
        return await begun.attempt;
      } catch (failure) {
        if (currentAccount() !== owner) throw failure;
        const attempt = upload(begun.input);
        running.set(id, { ...begun, attempt });
        return await attempt.catch(async (cause) => {
          if (await fileExists(begun.input.uri)) throw cause;
          throw new UserFacingError(t("composer.attachmentMissing"), { cause });
        });
      }
    }

    return {
      ...NOTHING,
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
      takeAll: () => set(NOTHING),
      remove: (id) => drop([id]),
      keepFirstImages: (count) => {
        const { images, files } = get();
        drop([...images, ...files.filter(isImageFile)].slice(count).map(({ id }) => id));
      },
      settleUploads: (attachments) =>
        Promise.all(
          attachments.map((attachment) => (isPreviewAttachment(attachment) ? settleUpload(attachment) : attachment)),
        ),
      reset: () => {
        const { images, files } = get();
        drop([...images, ...files].map(({ id }) => id));
        set(NOTHING);
      },
    };
  });

export type StagedItemsStore = ReturnType<typeof createStagedItems>;
