/** What the walk gives before the bundle runs: a line to it, and what the packages' own modules take and give. */
const { send, now } = globalThis.phoneLink;
export { now };
export const { modules: turboSpecs, expo: expoSpecs, settings } = globalThis.phoneSpecs;

export const tell = (kind, text) => send(JSON.stringify({ kind, text: String(text) }));

const told = new Set();
/** For what is wrong at every call. */
export function tellOnce(kind, text) {
  if (told.has(text)) return;
  told.add(text);
  tell(kind, text);
}

export const describe = (error) => String(error?.stack || error?.message || error);

/** Whatever is thrown here would end the app. */
export function attempt(where, work) {
  try {
    return work();
  } catch (error) {
    tell("crash", `${where}: ${describe(error)}`);
  }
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

/** Has the walk do something. It may answer more than once. */
export function ask(request, onAnswer) {
  const id = ++lastRequest;
  waiting.set(id, onAnswer);
  send(JSON.stringify({ kind: "ask", id, ...request }));
  return id;
}

export function receiveAnswer(answer) {
  const listener = waiting.get(answer.id);
  if (answer.isLast) waiting.delete(answer.id);
  if (listener) attempt("an answer", () => listener(answer));
}
