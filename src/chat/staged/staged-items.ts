import { createStore } from "zustand/vanilla";

import { uploadChatAttachment, type ChatAttachment, type PickedImage } from "@/api/attachments";
import { UserFacingError } from "@/api/errors";
import { t } from "@/i18n";
import { randomUUID } from "@/platform/random-uuid";
import { currentAccount } from "@/utils/stores";

import type { ChatRef } from "../refs/chat-refs";
import { rememberPreview } from "./local-previews";

type PendingItem = {
  id: string;
  fileName: string;
  /** In bytes; 0 when the picker didn't tell. */
  fileSize: number;
  mimeType: string;
  /** The local file. */
  uri: string;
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

type StagedItems = {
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
  /** Hands everything over to a prompt: the uploads go on, for `settleUploads`. */
  takeAll: () => void;
  /** Drops one item with its upload. */
  remove: (id: string) => void;
  /** Drops all images after the first ones, photos before image files. */
  keepFirstImages: (count: number) => void;
  /**
   * Waits for the uploads of items and gives their attachments in the order of the ids. One that failed is tried once
   * more. The uploads are looked up before anything is awaited, so a chat that closes meanwhile does no harm.
   */
  settleUploads: (ids: readonly string[]) => Promise<ChatAttachment[]>;
  reset: () => void;
} & StagedItems;

type Upload = {
  input: PickedImage;
  /** The latest attempt. */
  attempt: Promise<ChatAttachment>;
};

const NOTHING: StagedItems = { chatRef: null, images: [], files: [], uploads: {} };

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
      const attachment = await uploadChatAttachment(input, chatId, onProgress);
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
        () => patchUpload(id, { progress: 1, status: "uploaded" }),
        () => patchUpload(id, { status: "failed" }),
      );
    };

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

    async function settleUpload(id: string): Promise<ChatAttachment> {
      const begun = running.get(id);
      if (!begun) throw new UserFacingError(t("composer.attachmentMissing"));
      const owner = currentAccount();
      try {
        return await begun.attempt;
      } catch (failure) {
        if (currentAccount() !== owner) throw failure;
        const attempt = upload(begun.input);
        running.set(id, { ...begun, attempt });
        return await attempt;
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
      takeAll: () => set(NOTHING),
      remove: (id) => drop([id]),
      keepFirstImages: (count) => {
        const { images, files } = get();
        drop([...images, ...files.filter(isImageFile)].slice(count).map(({ id }) => id));
      },
      settleUploads: (ids) => Promise.all(ids.map(settleUpload)),
      reset: () => {
        const { images, files } = get();
        drop([...images, ...files].map(({ id }) => id));
        set(NOTHING);
      },
    };
  });

export type StagedItemsStore = ReturnType<typeof createStagedItems>;
