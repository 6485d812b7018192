import { attachmentKind, type Attachment, type AttachmentKind } from "@/api/attachments";

const GROUP_OF: Record<AttachmentKind, KnowledgeGroup> = {
  document: "documents",
  pdf: "documents",
  csv: "documents",
  markdown: "documents",
  text: "documents",
  link: "links",
  image: "images",
};
const GROUPS = ["documents", "links", "images"] as const;

type KnowledgeGroup = (typeof GROUPS)[number];
export type KnowledgeFilter = "all" | KnowledgeGroup;

/** The filters that a project's files offer, and the files that the chosen one shows: all, if it fits none. */
export function filterKnowledge(files: readonly Attachment[], chosen: KnowledgeFilter) {
  const groupOf = (file: Attachment) => GROUP_OF[attachmentKind(file)];
  const present = GROUPS.filter((group) => files.some((file) => groupOf(file) === group));
  const available: readonly KnowledgeFilter[] = present.length > 1 ? ["all", ...present] : [];
  const value = available.includes(chosen) ? chosen : "all";
  return { available, value, shown: value === "all" ? files : files.filter((file) => groupOf(file) === value) };
}
