import { readProjectAttachments, type Attachment } from "@/api/attachments";
import type { Project } from "@/api/records";
import { uniqueById } from "@/utils/unique-by-id";

/** What the chats of a project can draw on, in the order of its folders. A file may stand in several. */
export function projectFiles({ drives = [] }: Project): Attachment[] {
  const folders = drives.flatMap((drive) => drive.folders ?? []);
  return readProjectAttachments(folders.flatMap((folder) => folder.attachments ?? [])).filter(uniqueById());
}
