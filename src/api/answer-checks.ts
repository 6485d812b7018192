import * as v from "valibot";

import { ServiceError } from "./errors";

// What the generated descriptions of answers are made of, besides valibot's own.

/** What an answer may lack counts as lacking when it is odd. */
export const optional = <Schema extends v.GenericSchema>(schema: Schema) => v.fallback(v.optional(schema), undefined);

const receivedLengths = new WeakMap<readonly unknown[], number>();

/** How long a list of an answer was before its odd items were left out. */
export const receivedLength = (list: readonly unknown[]): number => receivedLengths.get(list) ?? list.length;

/** One odd item doesn't cost a list; but a list of odd items alone is none. */
export const listOf = <Schema extends v.GenericSchema>({ item }: { item: Schema }) =>
  v.pipe(
    v.array(v.unknown()),
    v.rawTransform(({ dataset: { value: given }, addIssue, NEVER }) => {
      const sound = given.flatMap((value) => read(item, value));
      receivedLengths.set(sound, given.length);
      if (sound.length > 0 || given.length === 0) return sound;
      addIssue();
      return NEVER;
    }),
  );

/** The same for what an answer names by id. */
export const recordOf = <Schema extends v.GenericSchema>(item: Schema) =>
  v.pipe(
    v.record(v.string(), v.unknown()),
    v.rawTransform(({ dataset: { value: given }, addIssue, NEVER }): Record<string, v.InferOutput<Schema>> => {
      const entries = Object.entries(given);
      const sound = entries.flatMap(([id, value]) => read(item, value).map((output) => [id, output] as const));
      if (sound.length > 0 || entries.length === 0) return Object.fromEntries(sound);
      addIssue();
      return NEVER;
    }),
  );

function read<Schema extends v.GenericSchema>(schema: Schema, value: unknown): v.InferOutput<Schema>[] {
  const { success, output } = v.safeParse(schema, value);
  return success ? [output] : [];
}

/** The answer as far as it is described. One of another shape has failed, as if the service had refused. */
export function readAnswer<Schema extends v.GenericSchema>(schema: Schema, answer: unknown): v.InferOutput<Schema> {
  const { success, output, issues } = v.safeParse(schema, answer);
  if (success) return output;
  throw new ServiceError(`Zephal's answer is not as described: ${v.getDotPath(issues[0]) ?? "all of it"}.`);
}
