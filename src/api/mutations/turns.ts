import { resetOnSignOut } from "@/utils/stores";

type Turn = { variables: unknown; ended: Promise<unknown> };

/** The latest change of each subject. */
const turns = new Map<string, Turn>();
resetOnSignOut(() => turns.clear());

/** The variables of the changes that are the latest of none of their subjects any more. */
const replaced = new WeakSet<object>();

/**
 * Resolves when a change may be sent: after the earlier ones of what it waits for. Sent at the same time, they could
 * arrive in any order. `subjects` says what is changed, such as the title of one chat. Returns the function to call when
 * the change has ended.
 */
export async function takeTurn(
  variables: unknown,
  subjects: readonly string[],
  waitsFor: readonly string[],
): Promise<() => void> {
  const earlier = waitsFor.map((subject) => turns.get(subject)?.ended);
  const before = subjects.flatMap((subject) => turns.get(subject) ?? []);
  let end = () => {};
  const own = new Promise<void>((resolve) => (end = resolve));
  // A change that hasn't waited may end before the earlier ones.
  const turn: Turn = { variables, ended: Promise.all([own, ...before.map(({ ended }) => ended)]) };
  for (const subject of subjects) turns.set(subject, turn);
  const latest = new Set(turns.values());
  for (const each of before) if (!latest.has(each)) replaced.add(Object(each.variables));
  await Promise.all(earlier);
  return end;
}

/** Whether the user has changed the same again since, or deleted it. It no longer matters then if the change fails. */
export const isReplaced = (variables: unknown): boolean => replaced.has(Object(variables));
