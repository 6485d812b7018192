/*
 * Provides the timers, animation frames and React scheduler of the simulated phone, all on one map
 * of timers. Nothing runs by itself: the caller repeats `tick`, which runs at most one due timer
 * and says how long to wait.
 */
import { define, now, report, runGuarded } from "./link.mjs";

const timers = new Map();
let lastTimer = 0;

export function addTimer(callback, delay = 0, args = [], every = undefined) {
  timers.set(++lastTimer, { at: now() + Math.max(Number(delay) || 0, 0), callback, args, every });
  return lastTimer;
}

export const inMicrotask = (callback) => void Promise.resolve().then(callback);

/**
 * Runs the next timer if it is due, and returns the milliseconds until there is something to do. It runs one timer at a
 * time, since the caller has to run the microtasks in between, as an event loop does.
 */
export function tick() {
  let next = null;
  // The strict comparison lets the timer that comes first in the map win when two are due at the
  // same time.
  for (const [id, timer] of timers) if (!next || timer.at < next[1].at) next = [id, timer];
  if (!next) return 1000;
  const [id, timer] = next;
  const time = now();
  if (timer.at > time) return timer.at - time;
  // An interval gets its next time before its callback runs, so the callback can still clear it.
  if (timer.every) timer.at = time + timer.every;
  else timers.delete(id);
  runGuarded("a timer", () => timer.callback(...timer.args));
  return 0;
}

const clear = (id) => void timers.delete(id);
define({
  setTimeout: (callback, delay, ...args) => addTimer(callback, delay, args),
  clearTimeout: clear,
  // At least 1 ms, because `tick` takes an `every` of 0 for a timer that runs once.
  setInterval: (callback, delay, ...args) => addTimer(callback, delay, args, Math.max(Number(delay) || 0, 1)),
  clearInterval: clear,
  requestAnimationFrame: (callback) => addTimer(() => callback(now()), 16),
  cancelAnimationFrame: clear,
  nativePerformanceNow: now,
  nativeLoggingHook: (text, level) => report(["debug", "log", "warn", "error"][level] || "log", text),
});

const PRIORITIES = { Immediate: 1, UserBlocking: 2, Normal: 3, Low: 4, Idle: 5 };
let priority = PRIORITIES.Normal;

function schedule(ownPriority, callback, { delay = 0 } = {}) {
  const task = { isCancelled: false };
  const run = () => {
    if (task.isCancelled) return;
    const before = priority;
    priority = ownPriority;
    try {
      const rest = callback(false);
      if (typeof rest === "function") {
        // A task that returns a function isn't finished. The function replaces the callback and
        // runs from a new timer under the same task, so cancelling still works.
        callback = rest;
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
