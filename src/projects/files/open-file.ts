import type { Attachment } from "@/api/attachments";

/** The open page, and the file that it showed last. */
export type OpenFile = { page: number; id?: string };

/** The page of the open file after the list has changed. If the file was deleted, the next one takes its page. */
export function followFile(files: readonly Pick<Attachment, "id">[], { page, id }: OpenFile): OpenFile {
  const place = files.findIndex((file) => file.id === id);
  return place === -1 ? { page, id: files[page]?.id } : { page: place, id };
}
