import { attempt, define, now, tell } from "./link.mjs";

const timers = new Map();
let lastTimer = 0;

export function addTimer(work, delay = 0, args = [], every = undefined) {
  timers.set(++lastTimer, { at: now() + Math.max(Number(delay) || 0, 0), work, args, every });
  return lastTimer;
}

export const later = (work) => void Promise.resolve().then(work);

/**
 * Runs what is due and gives the time until the next, in milliseconds. One task at a time, as an event loop does:
 * whoever calls it runs the microtasks in between.
 */
export function tick() {
  let next = null;
  for (const [id, timer] of timers) if (!next || timer.at < next[1].at) next = [id, timer];
  if (!next) return 1000;
  const [id, timer] = next;
  const time = now();
  if (timer.at > time) return timer.at - time;
  if (timer.every) timer.at = time + timer.every;
  else timers.delete(id);
  attempt("a timer", () => timer.work(...timer.args));
  return 0;
}

const clear = (id) => void timers.delete(id);
define({
  setTimeout: (work, delay, ...args) => addTimer(work, delay, args),
  clearTimeout: clear,
  setInterval: (work, delay, ...args) => addTimer(work, delay, args, Math.max(Number(delay) || 0, 1)),
  clearInterval: clear,
  requestAnimationFrame: (work) => addTimer(() => work(now()), 16),
  cancelAnimationFrame: clear,
  nativePerformanceNow: now,
  nativeLoggingHook: (text, level) => tell(["debug", "log", "warn", "error"][level] || "log", text),
});

const PRIORITIES = { Immediate: 1, UserBlocking: 2, Normal: 3, Low: 4, Idle: 5 };
let priority = PRIORITIES.Normal;

function schedule(own, work, { delay = 0 } = {}) {
  const task = { isCancelled: false };
  const run = () => {
    if (task.isCancelled) return;
    const before = priority;
    priority = own;
    try {
      const rest = work(false);
      if (typeof rest === "function") {
        work = rest;
        addTimer(run);
      }
    } finally {
      priority = before;
    }
  };
  addTimer(run, delay);
  return task;
}

const scheduler = {
  unstable_scheduleCallback: schedule,
  unstable_cancelCallback: (task) => void (task.isCancelled = true),
  unstable_shouldYield: () => false,
  unstable_requestPaint: () => {},
  unstable_now: now,
  unstable_getCurrentPriorityLevel: () => priority,
};
for (const [name, value] of Object.entries(PRIORITIES)) scheduler[`unstable_${name}Priority`] = value;
define({ nativeRuntimeScheduler: scheduler });
