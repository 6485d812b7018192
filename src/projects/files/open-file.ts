import type { Attachment } from "@/api/attachments";

/** The place in the pager, and the file that was last seen there. */
export type OpenFile = { page: number; id?: string };

/** The place of the open file after a change of the list. If the file was deleted, the one in its place opens. */
export function followFile(files: readonly Pick<Attachment, "id">[], { page, id }: OpenFile): OpenFile {
  const place = files.findIndex((file) => file.id === id);
  return place === -1 ? { page, id: files[page]?.id } : { page: place, id };
}
