export * from "./attachment-types";
export * from "./attachment-limits";
