import { t } from "@/i18n";
import { reencodeImage } from "@/platform/media/reencode-image";
import { fileSize } from "@/platform/media/upload-file";

import { UserFacingError } from "../errors";

export const UPLOAD_LIMITS = {
  /** Attachments of any kind in one chat. */
  filesPerChat: 10,
  /** Images for a model that makes videos. */
  imagesForVideo: 3,
  imageMegabytes: 10,
  fileMegabytes: 50,
} as const;

const MEGABYTE = 1024 * 1024;

/** An unknown size counts as within the limit. */
export function isOverSizeLimit(mimeType: string, bytes: number | null | undefined): boolean {
  const megabytes = mimeType.startsWith("image/") ? UPLOAD_LIMITS.imageMegabytes : UPLOAD_LIMITS.fileMegabytes;
  return (bytes ?? 0) > megabytes * MEGABYTE;
}

export const tooLargeMessage = (names: string): string =>
  t("attachments.limits.tooLarge", {
    imageMax: UPLOAD_LIMITS.imageMegabytes,
    fileMax: UPLOAD_LIMITS.fileMegabytes,
    names,
  });

/** Throws the text to show when the file is too large. */
export function refuseOverSizeLimit({ fileName, mimeType }: { fileName: string; mimeType: string }, bytes: number) {
  if (isOverSizeLimit(mimeType, bytes)) throw new UserFacingError(tooLargeMessage(fileName));
}

/**
 * The MIME types that may be uploaded, each with its extension. The order matters: a file whose type isn't known gets
 * the first type with its extension.
 */
export const ACCEPTED_TYPES: Readonly<Record<string, string>> = {
  "application/epub+zip": ".epub",
  "application/javascript": ".js",
  "application/json": ".json",
  "application/msword": ".doc",
  "application/pdf": ".pdf",
  "application/typescript": ".ts",
  "application/vnd.ms-excel": ".xls",
  "application/vnd.ms-powerpoint": ".ppt",
  "application/vnd.openxmlformats-officedocument.presentationml.presentation": ".pptx",
  "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet": ".xlsx",
  "application/vnd.openxmlformats-officedocument.wordprocessingml.document": ".docx",
  "application/x-typescript": ".ts",
  "application/xml": ".xml",
  "application/xhtml+xml": ".html",
  "image/jpeg": ".jpeg",
  "image/jpg": ".jpg",
  "image/png": ".png",
  "image/webp": ".webp",
  "message/rfc822": ".eml",
  "text/css": ".css",
  "text/csv": ".csv",
  "text/html": ".html",
  "text/java-archive": ".java",
  "text/javascript": ".js",
  "text/json": ".json",
  "text/markdown": ".md",
  "text/plain": ".txt",
  "text/rtf": ".rtf",
  "text/typescript": ".ts",
  "text/vnd.oasis.opendocument.spreadsheet": ".ods",
  "text/vnd.oasis.opendocument.text": ".odt",
  "text/x-ada": ".ada",
  "text/x-agda": ".agda",
  "text/x-assembly": ".asm",
  "text/x-basic": ".bas",
  "text/x-c": ".c",
  "text/x-c++": ".cpp",
  "text/x-c++src": ".cpp",
  "text/x-clojure": ".clj",
  "text/x-cmake": ".cmake",
  "text/x-cobol": ".cob",
  "text/x-code": ".txt",
  "text/x-coffeescript": ".coffee",
  "text/x-crystal": ".cr",
  "text/x-csrc": ".c",
  "text/x-d": ".d",
  "text/x-dart": ".dart",
  "text/x-dockerfile": ".txt",
  "text/x-elm": ".elm",
  "text/x-erlang": ".erl",
  "text/x-forth": ".fth",
  "text/x-fortran": ".f90",
  "text/x-fsharp": ".fs",
  "text/x-go": ".go",
  "text/x-groovy": ".groovy",
  "text/x-haskell": ".hs",
  "text/x-idris": ".idr",
  "text/x-java": ".java",
  "text/x-java-source": ".java",
  "text/x-julia": ".jl",
  "text/x-kotlin": ".kt",
  "text/x-lisp": ".lisp",
  "text/x-lua": ".lua",
  "text/x-makefile": ".txt",
  "text/x-matlab": ".m",
  "text/x-nasm": ".nasm",
  "text/x-nim": ".nim",
  "text/x-objectivec": ".m",
  "text/x-ocaml": ".ml",
  "text/x-pascal": ".pas",
  "text/x-perl": ".pl",
  "text/x-php": ".php",
  "text/x-powershell": ".ps1",
  "text/x-prolog": ".pl",
  "text/x-purescript": ".purs",
  "text/x-python": ".py",
  "text/x-python-script": ".py",
  "text/x-r": ".r",
  "text/x-racket": ".rkt",
  "text/x-reason": ".re",
  "text/x-restructuredtext": ".rst",
  "text/x-ruby": ".rb",
  "text/x-rust": ".rs",
  "text/x-scala": ".scala",
  "text/x-scheme": ".scm",
  "text/x-shellscript": ".sh",
  "text/x-smalltalk": ".st",
  "text/x-solidity": ".sol",
  "text/x-sql": ".sql",
  "text/x-swift": ".swift",
  "text/x-tcl": ".tcl",
  "text/x-toml": ".toml",
  "text/x-verilog": ".v",
  "text/x-vhdl": ".vhd",
  "text/x-yaml": ".yml",
  "text/x-zig": ".zig",
  "text/x.typescript": ".ts",
  "text/xml": ".xml",
};

/** The text after the last dot, in lower case. For a name without a dot that is the whole name. */
export function fileExtension(fileName: string): string {
  return fileName.slice(fileName.lastIndexOf(".") + 1).toLowerCase();
}

/** HEIC and HEIF photos have to be converted to JPEG, because the server accepts neither. */
export function isHeic(fileName: string, mimeType: string): boolean {
  return mimeType.toLowerCase().includes("hei") || ["heic", "heif"].includes(fileExtension(fileName));
}

/** The MIME type to upload a file with, or null if it may not be uploaded. */
export function acceptedTypeOf(fileName: string, mimeType: string): string | null {
  const type = mimeType.toLowerCase();
  if (Object.hasOwn(ACCEPTED_TYPES, type)) return type;
  if (isHeic(fileName, type)) return "image/heic";
  const extension = fileExtension(fileName);
  return Object.keys(ACCEPTED_TYPES).find((accepted) => ACCEPTED_TYPES[accepted] === `.${extension}`) ?? null;
}

/** A photo from a picker or the camera. */
export type PickedImage = {
  uri: string;
  fileName: string;
  mimeType: string;
  width?: number;
  height?: number;
};

const LONGEST_SIDE = 2048;

/**
 * Returns the photo itself, or a JPEG of it if its format isn't accepted or it is too large. Throws the text to show if
 * that doesn't help either.
 */
export async function normalisePickedImage(image: PickedImage): Promise<PickedImage> {
  const { fileName, mimeType, uri } = image;
  const type = mimeType.toLowerCase();
  const isAccepted = type.startsWith("image/") && Object.hasOwn(ACCEPTED_TYPES, type);
  if (!isAccepted && !isHeic(fileName, mimeType)) throw new UserFacingError(unsupportedTypeMessage(fileName, mimeType));
  if (isAccepted && !isOverSizeLimit(mimeType, await fileSize(uri))) return image;

  const jpeg = await reencodeImage(uri, sizeWithinLimit(image));
  if (isOverSizeLimit("image/jpeg", await fileSize(jpeg))) {
    throw new UserFacingError(t("attachments.limits.imageTooLarge", { max: UPLOAD_LIMITS.imageMegabytes }));
  }
  return { fileName: fileName.replace(/\.\w+$/, ".jpg"), mimeType: "image/jpeg", uri: jpeg };
}

function sizeWithinLimit({ width = 0, height = 0 }: PickedImage) {
  if (Math.max(width, height) <= LONGEST_SIDE) return undefined;
  return width >= height ? { width: LONGEST_SIDE } : { height: LONGEST_SIDE };
}

function unsupportedTypeMessage(fileName: string, mimeType: string): string {
  const extension = fileExtension(fileName);
  return extension
    ? t("attachments.unsupportedExtension", { extension, fileName })
    : t("attachments.unsupportedMimeType", { fileName, mimeType });
}
