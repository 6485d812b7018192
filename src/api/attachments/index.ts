export {
  ACCEPTED_TYPES,
  acceptedTypeOf,
  isOverSizeLimit,
  normalisePickedImage,
  UPLOAD_LIMITS,
  type PickedImage,
} from "./accepted-files";
export * from "./attachment";
export * from "./upload";
