import * as v from "valibot";

import { ServiceError } from "./errors";

// The generated schemas of responses use these in place of valibot's own.

/** An invalid optional field is read as missing. A missing one gets its default value, if it has one. */
export function optional<Schema extends v.GenericSchema>(schema: Schema) {
  const missing = v.getDefault(schema);
  return v.fallback(v.optional(schema, missing), missing);
}

const receivedLengths = new WeakMap<readonly unknown[], number>();

/** The length of a response's list before its invalid items were dropped. */
export const receivedLength = (list: readonly unknown[]): number => receivedLengths.get(list) ?? list.length;

/** Drops invalid items; fails if all are invalid. For an empty list the server may send null. */
export const listOf = <Schema extends v.GenericSchema>({ item }: { item: Schema }) =>
  v.pipe(
    v.nullable(v.array(v.unknown())),
    v.transform((received) => received ?? []),
    v.rawTransform(({ dataset: { value: received }, addIssue, NEVER }) => {
      const valid = received.flatMap((value) => read(item, value));
      receivedLengths.set(valid, received.length);
      if (valid.length > 0 || received.length === 0) return valid;
      addIssue();
      return NEVER;
    }),
  );

/** The same for an object whose keys are ids. */
export const recordOf = <Schema extends v.GenericSchema>(item: Schema) =>
  v.pipe(
    v.nullable(v.record(v.string(), v.unknown())),
    v.transform((received) => received ?? {}),
    v.rawTransform(({ dataset: { value: received }, addIssue, NEVER }): Record<string, v.InferOutput<Schema>> => {
      const entries = Object.entries(received);
      const valid = entries.flatMap(([id, value]) => read(item, value).map((output) => [id, output] as const));
      if (valid.length > 0 || entries.length === 0) return Object.fromEntries(valid);
      addIssue();
      return NEVER;
    }),
  );

/** A list with the value, or an empty one if it is invalid. */
function read<Schema extends v.GenericSchema>(schema: Schema, value: unknown): v.InferOutput<Schema>[] {
  const { success, output } = v.safeParse(schema, value);
  return success ? [output] : [];
}

/** Keeps the described fields of a response. An invalid response throws the same error as a refusal of the server. */
export function readResponse<Schema extends v.GenericSchema>(schema: Schema, response: unknown): v.InferOutput<Schema> {
  const { success, output, issues } = v.safeParse(schema, response);
  if (success) return output;
  throw new ServiceError(`Zephal sent an invalid response: ${v.getDotPath(issues[0]) ?? "all of it"}.`);
}
