import { readProjectAttachments, type Attachment } from "@/api/attachments";
import type { Project } from "@/api/records";
import { uniqueById } from "@/utils/unique-by-id";

/** The files that a project's chats can use, in the order of its folders. A file in several folders is listed once. */
export function projectFiles({ drives = [] }: Project): Attachment[] {
  const folders = drives.flatMap((drive) => drive.folders ?? []);
  return readProjectAttachments(folders.flatMap((folder) => folder.attachments ?? [])).filter(uniqueById());
}
