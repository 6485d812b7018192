import { resetOnSignOut } from "@/utils/stores";

export type Turn = {
  /** What is changed, for example the title of a chat. A later change of the same replaces this one. */
  subjects: readonly string[];
  /** Changes in the same queue are sent one after the other: sent together, they could arrive in any order. */
  queues: readonly string[];
  /** Only later changes wait for this one, which is sent at once. */
  isUrgent: boolean;
};

/** When the changes in each queue have ended. */
const queuesEnded = new Map<string, Promise<unknown>>();
/** The variables of the latest change of each subject. */
const latest = new Map<string, object>();
const subjectsOf = new WeakMap<object, readonly string[]>();
resetOnSignOut(() => {
  queuesEnded.clear();
  latest.clear();
});

/** Resolves when a change may be sent. Returns the function to call when it has ended. */
export async function takeTurn(variables: unknown, { subjects, queues, isUrgent }: Turn): Promise<() => void> {
  const change = Object(variables) as object;
  subjectsOf.set(change, subjects);
  for (const subject of subjects) latest.set(subject, change);

  const earlier = Promise.all(queues.map((name) => queuesEnded.get(name)));
  let end = () => {};
  const own = new Promise<void>((resolve) => (end = resolve));
  for (const name of queues) queuesEnded.set(name, Promise.all([earlier, own]));
  if (!isUrgent) await earlier;
  return end;
}

/** Whether the user has changed the same again since, or deleted it. It no longer matters then if the change fails. */
export function isReplaced(variables: unknown): boolean {
  const change = Object(variables) as object;
  const subjects = subjectsOf.get(change) ?? [];
  return subjects.length > 0 && subjects.every((subject) => latest.get(subject) !== change);
}
