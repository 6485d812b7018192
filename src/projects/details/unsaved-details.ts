import * as v from "valibot";

import type { ProjectDetails } from "@/api/project-details";
import type { Project } from "@/api/records";
import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

type Details = Partial<ProjectDetails>;

const DETAILS = v.partial(
  v.object({ name: v.string(), description: v.string(), systemPrompt: v.string(), symbol: v.string() }),
);
const UNSAVED = v.object({ changes: DETAILS, before: DETAILS });

/** What a project form was to store, until it is known to be stored; also after a restart. */
const useUnsaved = accountStore<{ unsaved: Record<string, { changes: Details; before: Details }> }>()(
  () => ({ unsaved: {} }),
  {
    name: "project-details",
    kept: { unsaved: v.record(v.string(), v.fallback(UNSAVED, { changes: {}, before: {} })) },
  },
);

/** `subject` is the project or chat that a form is about, or "new"; `before` is what the changes were written over. */
export const keepDetails = (
  subject: string,
  changes: Details,
  { name, description, systemPrompt, symbol }: Details,
): void =>
  useUnsaved.setState(({ unsaved }) => ({
    unsaved: { ...unsaved, [subject]: { changes, before: { name, description, systemPrompt, symbol } } },
  }));

/** Leaves out each field that somebody else has changed since. */
export function unsavedDetails(subject: string, current: Details): Details {
  const { changes = {}, before = {} } = ownValue(useUnsaved.getState().unsaved, subject) ?? {};
  const fields = (Object.keys(changes) as (keyof Details)[]).filter((field) => before[field] === current[field]);
  return Object.fromEntries(fields.map((field) => [field, changes[field]]));
}

/** For when the details are stored, or the user has cancelled. */
export const forgetDetails = (subject: string) =>
  useUnsaved.setState(({ unsaved: { [subject]: _forgotten, ...others } }) => ({ unsaved: others }));

/** Forgets those of a new project that is in the list: the app may have ended before the server responded. */
export function forgetDetailsOf(projects: readonly Project[]): void {
  const { name, description } = useUnsaved.getState().unsaved.new?.changes ?? {};
  const isStored = (project: Project) => project.name === name?.trim() && project.description === description?.trim();
  if (projects.some(isStored)) forgetDetails("new");
}
