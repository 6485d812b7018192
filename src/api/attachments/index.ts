export {
  ACCEPTED_TYPES,
  acceptedTypeOf,
  isOverSizeLimit,
  normalisePickedImage,
  tooLargeMessage,
  UPLOAD_LIMITS,
  type PickedImage,
} from "./accepted-files";
export * from "./attachment";
export * from "./upload";
