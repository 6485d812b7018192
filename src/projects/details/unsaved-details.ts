import * as v from "valibot";

import type { ProjectDetails } from "@/api/project-details";
import { accountStore } from "@/utils/stores";

type Changes = Partial<ProjectDetails>;

const CHANGES = v.partial(
  v.object({ name: v.string(), description: v.string(), systemPrompt: v.string(), symbol: v.string() }),
);

/** What was written into the project forms and is not stored yet, also after a restart. */
const useUnsaved = accountStore<{ unsaved: Record<string, Changes> }>()(() => ({ unsaved: {} }), {
  name: "project-details",
  kept: { unsaved: v.record(v.string(), v.fallback(CHANGES, {})) },
});

const NONE: Changes = {};

/** `subject` is the project or chat that a form is about, or "new". */
export const useUnsavedDetails = (subject: string) => useUnsaved(({ unsaved }) => unsaved[subject]) ?? NONE;

export const keepDetails = (subject: string, changes: Changes) =>
  useUnsaved.setState(({ unsaved }) => ({ unsaved: { ...unsaved, [subject]: { ...unsaved[subject], ...changes } } }));

/** Once they are stored, or the user has called them off. */
export const forgetDetails = (subject: string) =>
  useUnsaved.setState(({ unsaved: { [subject]: _forgotten, ...others } }) => ({ unsaved: others }));
