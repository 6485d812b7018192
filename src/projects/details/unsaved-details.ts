import * as v from "valibot";

import { isMadeWith, type ProjectDetails } from "@/api/project-details";
import type { Project } from "@/api/records";
import { ownValue } from "@/utils/own-value";
import { accountStore } from "@/utils/stores";

type Details = Partial<ProjectDetails>;

const DETAILS = v.partial(
  v.object({ name: v.string(), description: v.string(), systemPrompt: v.string(), symbol: v.string() }),
);
const UNSAVED = v.object({ changes: DETAILS, original: DETAILS });

/** Submitted details of projects, kept until they are known to be saved, also across a restart. */
const useUnsaved = accountStore<{ unsaved: Record<string, { changes: Details; original: Details }> }>()(
  () => ({ unsaved: {} }),
  {
    name: "project-details",
    kept: { unsaved: v.record(v.string(), v.fallback(UNSAVED, { changes: {}, original: {} })) },
  },
);

/** `draftKey` is the id of the project or chat that the form is about, or "new". */
export const keepDetails = (
  draftKey: string,
  changes: Details,
  { name, description, systemPrompt, symbol }: Details,
): void =>
  useUnsaved.setState(({ unsaved }) => ({
    unsaved: { ...unsaved, [draftKey]: { changes, original: { name, description, systemPrompt, symbol } } },
  }));

/** The kept changes, without fields that another user has changed since. */
export function unsavedDetails(draftKey: string, current: Details): Details {
  const { changes = {}, original = {} } = ownValue(useUnsaved.getState().unsaved, draftKey) ?? {};
  const fields = (Object.keys(changes) as (keyof Details)[]).filter((field) => original[field] === current[field]);
  return Object.fromEntries(fields.map((field) => [field, changes[field]]));
}

/** To be called when the details are saved, or the user has cancelled. */
export const forgetDetails = (draftKey: string) =>
  useUnsaved.setState(({ unsaved: { [draftKey]: _forgotten, ...others } }) => ({ unsaved: others }));

/** Forgets the details of a new project that is in the list: the app may have ended before the server responded. */
export function forgetDetailsIfCreated(projects: readonly Project[]): void {
  const { changes = {} } = useUnsaved.getState().unsaved.new ?? {};
  if (projects.some(isMadeWith(changes))) forgetDetails("new");
}
