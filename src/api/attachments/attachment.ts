import { parse } from "papaparse";

import { t } from "@/i18n";
import { formatNumber } from "@/i18n/numbers";
import { DOCUMENT_VIEWER_BASE_URL, OFFICE_VIEWER_BASE_URL } from "@/platform/settings";
import { parseUrl } from "@/utils/parse-url";

import { deleteV2UserAttachmentsDeleteMultiple, deleteV2UserAttachmentsDeleteSingle } from "../operations";
import type { Attachment } from "../records";
import { acceptedTypeOf, fileExtension } from "./accepted-files";

const IMAGE_TYPES = ["IMAGE", "GLOBAL_IMAGE", "GEN_IMAGE", "GLOBAL_GEN_IMAGE", "CONNECTED_APP_IMAGE"] as const;
const CHAT_FILE_TYPES = ["FILE", "GLOBAL_FILE", "CONNECTED_APP_FILE"] as const;

export type { Attachment };
export type AttachmentType = Attachment["type"];
export type ImageAttachment = Attachment & { type: (typeof IMAGE_TYPES)[number] };
export type FileAttachment = Attachment & { type: (typeof CHAT_FILE_TYPES)[number] };
/** The attachments that a chat message can have. Links can't be attached. */
export type ChatAttachment = ImageAttachment | FileAttachment;

export function isZephalImageAttachment(attachment: Attachment): attachment is ImageAttachment {
  return IMAGE_TYPES.some((type) => type === attachment.type);
}

export function isZephalFileAttachment(attachment: Attachment): attachment is FileAttachment {
  return CHAT_FILE_TYPES.some((type) => type === attachment.type);
}

export function isZephalChatAttachment(attachment: Attachment): attachment is ChatAttachment {
  return isZephalImageAttachment(attachment) || isZephalFileAttachment(attachment);
}

/** Decides how an attachment is previewed. */
export type AttachmentKind = "image" | "link" | "pdf" | "csv" | "markdown" | "text" | "document";

const LINK_TYPES = ["LINK", "GLOBAL_LINK", "WEB_PAGE", "WEB_ACCESS_GEN_LINK"];
const TEXT_EXTENSIONS = "c cpp css go html java js json jsx md php py rb rst rtf ts tsx txt xml".split(" ");
const OFFICE_EXTENSIONS = ["doc", "docx", "ppt", "pptx", "xls", "xlsx"];
const SIZE_UNITS = ["B", "KB", "MB", "GB", "TB"] as const;

/** For images and links the type decides, for other files the extension before the type. */
export function attachmentKind(attachment: Attachment): AttachmentKind {
  const type = attachment.type.toUpperCase();
  if (type.includes("IMAGE")) return "image";
  if (LINK_TYPES.includes(type)) return "link";

  const extension = extensionOf(attachment);
  if (extension === "pdf" || extension === "csv") return extension;
  if (extension === "md") return "markdown";
  if (TEXT_EXTENSIONS.includes(extension) || type.includes("PASTED_TEXT") || isSourceCode(attachment)) return "text";
  return OFFICE_EXTENSIONS.includes(extension) || type.includes("FILE") ? "document" : "link";
}

/** The server accepts source code of many languages, all under types that begin with "text/". */
const isSourceCode = ({ fileName = "", mimeType = "" }: Attachment): boolean =>
  /^text\/(?!vnd)/.test(acceptedTypeOf(fileName, mimeType) ?? "");

/** The text of the attachment's badge, at most four letters. */
export function attachmentTag(attachment: Attachment): string {
  if (attachmentKind(attachment) === "link") return "URL";
  return extensionOf(attachment).toUpperCase().slice(0, 4) || "FILE";
}

export function attachmentLabel({ title, fileName }: Attachment): string {
  return title || fileName || t("attachments.untitled");
}

export function attachmentHost({ url }: Attachment): string {
  return parseUrl(url)?.host.replace(/^www\./, "") ?? "";
}

export function attachmentFavicon({ favicon }: Attachment): string | undefined {
  return favicon;
}

/** In bytes. */
export function attachmentSize({ metadata }: Attachment): number {
  return metadata?.size ?? 0;
}

/** The address of a web page that shows the attachment; empty if there is none. */
export function attachmentViewerUrl(attachment: Attachment): string {
  const { url } = attachment;
  if (!url || !["http:", "https:"].includes(parseUrl(url)?.protocol ?? "")) return "";
  const extension = extensionOf(attachment);
  if (OFFICE_EXTENSIONS.includes(extension)) {
    return `${OFFICE_VIEWER_BASE_URL}/op/embed.aspx?src=${encodeURIComponent(url)}`;
  }
  if (extension === "pdf") {
    return `${DOCUMENT_VIEWER_BASE_URL}/viewer?url=${encodeURIComponent(url)}&embedded=true`;
  }
  // A web view can't show other documents.
  return attachmentKind(attachment) === "document" ? "" : url;
}

/** "5.12 MB", in the interface language. */
export function formatStorage(bytes: number): string {
  let value = Math.abs(bytes);
  let unit = 0;
  while (value >= 1024 && unit < SIZE_UNITS.length - 1) {
    value /= 1024;
    unit++;
  }
  return t(`attachments.size.${SIZE_UNITS[unit]!}`, { value: formatNumber(value) });
}

/** The first rows of a delimited text file. The delimiter is the one that gives the most cells. */
export function parseDelimited(text: string, maxRows?: number): string[][] {
  const lines = text.trim().replace(/\r\n?/g, "\n");
  // The parser would take many seconds on a phone to find out by itself how the lines end.
  const [rows] = [",", ";", "\t", "|"]
    .map((delimiter) => parse<string[]>(lines, { delimiter, newline: "\n", preview: maxRows }).data)
    .sort((one, other) => other.flat().length - one.flat().length);
  return rows!;
}

/** The valid attachments in a project's list, whose items can be anything. */
export function readProjectAttachments(values: readonly unknown[]): Attachment[] {
  return values.filter((value): value is Attachment => {
    const { id, type } = (value ?? {}) as Partial<Attachment>;
    return typeof id === "string" && typeof type === "string";
  });
}

// The server reads some of the ids from the body and some from the query, so both hold them.

export async function deleteProjectAttachment(id: string, projectId: string): Promise<void> {
  await deleteV2UserAttachmentsDeleteSingle({ body: { id, projectId }, query: { id, projectId }, throwOnError: true });
}

export async function deleteVaultAttachments(attachmentIds: readonly string[]): Promise<void> {
  const [id, ...others] = attachmentIds;
  if (id !== undefined && others.length === 0) {
    await deleteV2UserAttachmentsDeleteSingle({ body: { id }, query: { id }, throwOnError: true });
    return;
  }
  const all = { attachmentIds: [...attachmentIds] };
  await deleteV2UserAttachmentsDeleteMultiple({ body: all, query: all, throwOnError: true });
}

/** In lower case; empty when neither the name nor the address has one. */
function extensionOf({ fileName, url }: Attachment): string {
  const named = fileName?.includes(".") ? fileExtension(fileName) : "";
  if (named) return named;
  const lastSegment = parseUrl(url)?.pathname.split("/").at(-1) ?? "";
  return lastSegment.includes(".") ? fileExtension(lastSegment) : "";
}
