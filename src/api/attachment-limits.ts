export const UPLOAD_LIMITS = {
  /** Attachments of any kind in one chat. */
  filesPerChat: 10,
  /** Images for a model that makes videos. */
  imagesForVideo: 3,
  imageMegabytes: 10,
  fileMegabytes: 50,
} as const;

const MEGABYTE = 1024 * 1024;

/** A size that is not known counts as within the limit. */
export function isOverSizeLimit(mimeType: string, bytes: number | null | undefined): boolean {
  const megabytes = mimeType.startsWith("image/") ? UPLOAD_LIMITS.imageMegabytes : UPLOAD_LIMITS.fileMegabytes;
  return (bytes ?? 0) > megabytes * MEGABYTE;
}
