import type { Attachment, ChatAttachment } from "@/api/attachments";
import { resetOnSignOut } from "@/utils/stores";

type LocalPreview = {
  uri: string;
  /** Width divided by height, if they are known. */
  ratio?: number;
};

const MAX_PREVIEWS = 80;

const previews = new Map<string, LocalPreview>();
resetOnSignOut(() => previews.clear());

/** Remembers which local file an attachment was uploaded from, so that a sent photo isn't downloaded to be shown. */
export function rememberPreview(attachmentId: string, preview: LocalPreview): void {
  if (previews.has(attachmentId)) return;
  const [oldest] = previews.keys();
  if (previews.size >= MAX_PREVIEWS && oldest !== undefined) previews.delete(oldest);
  previews.set(attachmentId, preview);
}

export const localPreviewFor = (attachmentId: string) => previews.get(attachmentId);

type LocalFile = { id: string; fileName: string; mimeType: string; uri: string };

/** Takes the place of an attachment in a prompt while its photo or file is still being uploaded. */
export const previewAttachment = ({ id, fileName, mimeType, uri }: LocalFile): ChatAttachment => ({
  id,
  fileName,
  mimeType,
  url: uri,
  type: mimeType.startsWith("image/") ? "IMAGE" : "FILE",
  gcsId: "",
});

export const isPreviewAttachment = ({ gcsId }: Attachment) => gcsId === "";
