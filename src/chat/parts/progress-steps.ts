import type { ProgressStep, ProgressValue } from "./message-part";

type Fields = Readonly<Record<string, unknown>>;

const isRecord = (value: unknown): value is Fields => typeof value === "object" && value !== null;
const isText = (value: unknown) => typeof value === "string";
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function isProgressValue(value: unknown): value is ProgressValue {
  if (!isRecord(value) || !isText(value.type)) return false;
  if (value.type === "LINK") return isText(value.url) && isText(value.title);
  if (value.type === "FILE") return isText(value.title) && isText(value.ext);
  return isText(value.value);
}

/** Replaces invalid fields that the views need, and keeps the others as the server sends them. */
export const readStep = (step: Fields): ProgressStep => ({
  ...step,
  name: typeof step.name === "string" ? step.name : "",
  tags: listOf(step.tags).filter((tag) => typeof tag === "string"),
  values: listOf(step.values).filter(isProgressValue),
});
