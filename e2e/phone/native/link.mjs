/** Set up by phone.ts before this code runs: the connection to the test, and the signatures of all native modules. */
const { send, now } = globalThis.phoneLink;
export { now };
export const { modules: turboSpecs, expo: expoSpecs, settings } = globalThis.phoneSpecs;

export const report = (kind, text) => send(JSON.stringify({ kind, text: String(text) }));

const reported = new Set();
/** For problems that would be reported again at every call. */
export function reportOnce(kind, text) {
  if (reported.has(text)) return;
  reported.add(text);
  report(kind, text);
}

export const describe = (error) => String(error?.stack || error?.message || error);

/** Runs code of the app as the native side does, where an error would end the app. It is reported as a crash. */
export function runGuarded(where, callback) {
  try {
    return callback();
  } catch (error) {
    report("crash", `${where}: ${describe(error)}`);
  }
}

let nativeTime = 0;

/** Does work that a phone does outside of JavaScript, so that it isn't counted as the app's. */
export function natively(work) {
  const start = now();
  try {
    return work();
  } finally {
    nativeTime += now() - start;
  }
}

/** The time of that work since the last call, in ms. */
export function takeNativeTime() {
  const time = nativeTime;
  nativeTime = 0;
  return time;
}

export const kindOf = (value) => (value === null ? "null" : Array.isArray(value) ? "array" : typeof value);

export function define(names) {
  for (const name of Object.keys(names)) {
    Object.defineProperty(globalThis, name, {
      value: names[name],
      writable: true,
      configurable: true,
      enumerable: true,
    });
  }
}

const waiting = new Map();
let lastRequest = 0;

/** Asks the test for something that only it can do, such as network requests. It may respond more than once. */
export function requestFromTest(request, onResponse) {
  const id = ++lastRequest;
  waiting.set(id, onResponse);
  send(JSON.stringify({ kind: "request", id, ...request }));
  return id;
}

export function receiveResponse(response) {
  const listener = waiting.get(response.id);
  if (response.isLast) waiting.delete(response.id);
  if (listener) runGuarded("a response", () => listener(response));
}
