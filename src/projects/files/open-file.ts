import type { Attachment } from "@/api/attachments";

/** The place in the pager, and the file that was last seen there. */
export type OpenFile = { page: number; id?: string };

/** Where the open file stands once the list has changed beneath it. When it has gone, the one in its place is open. */
export function followFile(files: readonly Pick<Attachment, "id">[], { page, id }: OpenFile): OpenFile {
  const place = files.findIndex((file) => file.id === id);
  return place === -1 ? { page, id: files[page]?.id } : { page: place, id };
}
