export { ACCEPTED_TYPES, acceptedTypeOf } from "./attachment-accepted-types";
export { deleteProjectAttachment, deleteVaultAttachments } from "./attachment-deletion";
export * from "./attachment-display";
export { normalisePickedImage, type PickedImage } from "./attachment-image";
export { isOverSizeLimit, UPLOAD_LIMITS } from "./attachment-limits";
export * from "./attachment-types";
export {
  putWithProgress,
  uploadAttachment,
  uploadChatAttachment,
  type UploadedFile,
  type UploadStatus,
} from "./attachment-upload";
