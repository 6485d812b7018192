/**
 * The UI thread. On a phone, worklets run in a second engine: they get copies of values, and can't call functions that
 * are no worklets. Here both run in one engine, but worklets get copies and another global object as well.
 */
import { addTimer } from "./clock.mjs";
import { describe, kindOf, now, report, settings } from "./link.mjs";
import { nativeState } from "./nodes.mjs";

const LANGUAGE =
  "Object Array Map Set WeakMap WeakSet WeakRef Math JSON Number String Boolean Symbol BigInt RegExp Error TypeError " +
  "RangeError Date Promise Proxy Reflect ArrayBuffer DataView Uint8Array Int8Array Uint16Array Int16Array Uint32Array " +
  "Int32Array Float32Array Float64Array Uint8ClampedArray parseInt parseFloat isNaN isFinite NaN Infinity undefined";
/** Functions that the UI thread has in a version of its own. */
const OWN =
  "queueMicrotask requestAnimationFrame cancelAnimationFrame setTimeout clearTimeout setInterval clearInterval " +
  "setImmediate clearImmediate";
/** Globals that are undefined on the UI thread. */
const UNKNOWN = "window self fetch URL URLSearchParams nativeFabricUIManager expo process alert require";

/** The global object of the UI thread. */
export const ui = {
  _WORKLET: true,
  __RUNTIME_KIND: 2,
  __RUNTIME_NAME: "UI",
  __DEV__: false,
  _WORKLETS_BUNDLE_MODE_ENABLED: false,
  performance: { now },
  _getAnimationTimestamp: now,
  _toString: String,
  _log: (value) => report("log", `UI: ${value}`),
  _beginSection() {},
  _endSection() {},
  _scheduleTimeoutCallback: (delay, id) =>
    void addTimer(() => onUI("a timeout", () => ui.__runTimeoutCallback(id)), delay),
  __nativeRequestAnimationFrame: (work) => void addTimer(() => onUI("a frame", () => work(now())), 16),
  evalWithSourceUrl: runOnUI,
};
for (const name of LANGUAGE.split(" ")) ui[name] = globalThis[name];
ui.global = ui.globalThis = ui;

const scope = {
  globalThis: ui,
  global: ui,
  _WORKLET: true,
  performance: ui.performance,
  console: new Proxy({}, { get: (_, method) => ui.console[method] }),
};
for (const name of OWN.split(" ")) scope[name] = (...args) => ui[name](...args);
for (const name of UNKNOWN.split(" ")) scope[name] = undefined;

function runOnUI(code) {
  return new Function(...Object.keys(scope), `return ${code}`)(...Object.values(scope));
}

let isUI = false;

function onSide(ofUI, work) {
  const before = isUI;
  isUI = ofUI;
  try {
    return work();
  } finally {
    isUI = before;
  }
}

function calledOnUI(work) {
  return onSide(true, () => {
    const result = work();
    ui.__callMicrotasks?.();
    return result;
  });
}

/** Runs code on the UI thread, where an error ends the app. It is reported as a crash. */
export function onUI(where, work) {
  try {
    return calledOnUI(work);
  } catch (error) {
    report("crash", `on the UI thread, ${where}: ${describe(error)}`);
  }
}

/** The values that are passed between the threads, by the ref that stands for each. `make` builds a copy for the caller. */
const packed = new WeakMap();

function pack(make, more) {
  const ref = { __serializableRef: true };
  packed.set(ref, { make, ...more });
  return ref;
}

export function contentOf(ref) {
  if (ref === undefined) return { make: () => undefined };
  const content = Object(ref) === ref ? packed.get(ref) : undefined;
  if (!content) throw new Error(`[Worklets] Expecting the object to be of type SerializableJSRef, got ${kindOf(ref)}`);
  return content;
}

const unpack = (ref) => contentOf(ref).make();
const here = () => (isUI ? ui : globalThis);

/** On the UI thread, a retained value is built once and then reused. */
function retained(make, isRetained = true) {
  let kept;
  return () => (isUI && isRetained ? (kept ??= make()) : make());
}

const packValue = (value) => pack(() => value);

function packObject(object, isRetained, source) {
  const entries = Object.entries(object).map(([key, ref]) => [key, contentOf(ref)]);
  const state = Object(source) === source ? nativeState.get(source) : undefined;
  const content = Object(source) === source ? packed.get(source) : undefined;
  const make = () => {
    const made = {};
    for (const [key, { make: makeValue }] of entries) made[key] = makeValue();
    if (state) nativeState.set(made, state);
    else if (content) packed.set(made, content);
    return made;
  };
  return pack(retained(make, Boolean(isRetained)));
}

function packArray(array, isRetained) {
  const contents = Array.from(array, contentOf);
  return pack(
    retained(() => contents.map(({ make }) => make()), Boolean(isRetained)),
    { contents },
  );
}

function packWorklet(object, isRetained) {
  const { make } = contentOf(packObject(object));
  return pack(
    retained(() => here().__valueUnpacker(make(), "Worklet"), Boolean(isRetained)),
    { isWorklet: true },
  );
}

function packInitializer(object) {
  const { make } = contentOf(packObject(object));
  return pack(retained(() => here().__valueUnpacker(make(), "Handle")));
}

/** A function of the app. The UI thread gets a stand-in, which it can't call but can pass back to the app. */
function packFunction(work, name) {
  const content = { isFunction: true, work };
  let guard;
  content.make = () => {
    if (!isUI) return work;
    if (!guard) {
      guard = ui.__remoteFunctionUnpacker(name || work.name);
      packed.set(guard, content);
    }
    return guard;
  };
  const ref = { __serializableRef: true };
  packed.set(ref, content);
  return ref;
}

function packAnything(value, source) {
  if (typeof value === "function") throw new Error("[Worklets] A function of the UI thread can't be copied.");
  if (Object(value) !== value) return packValue(value);
  if (value.__workletHash !== undefined) return packWorklet(value);
  if (value.__init !== undefined) return packInitializer(value);
  return Array.isArray(value) ? packArray(value) : packObject(value, false, source);
}

function packSynchronizable(initial) {
  const content = { held: initial };
  content.make = () => {
    const copy = {};
    packed.set(copy, content);
    return here().__synchronizableUnpacker(copy);
  };
  const ref = { __serializableRef: true };
  packed.set(ref, content);
  return ref;
}

function packShareable(host, initial, isSync, decorateHost, decorateGuest) {
  let value;
  const hostValue = () => {
    value ??= { made: ui.__shareableHostUnpacker(unpack(initial), unpack(decorateHost)) };
    return value.made;
  };
  const ref = pack(() => (isUI ? hostValue() : globalThis.__shareableGuestUnpacker(host, ref, unpack(decorateGuest))));
  if (isSync) onSide(true, hostValue);
  return ref;
}

function runSync(ref) {
  const { isWorklet, make } = contentOf(ref);
  if (!isWorklet) throw new Error("[Worklets] Only worklets can be executed on a worklet runtime.");
  const result = calledOnUI(() => make()());
  return onSide(false, () => unpack(result));
}

const onApp = (work) => void addTimer(() => onSide(false, work));
const flagOf = (name) => settings.flags[name] ?? false;
const nothing = () => {};

const worklets = {
  loadUnpackers(...sources) {
    for (let index = 0; index < sources.length; index += 3) {
      onUI("an unpacker", () => runOnUI(`(${sources[index]}\n)`)());
    }
  },
  createSerializableString: packValue,
  createSerializableNumber: packValue,
  createSerializableBoolean: packValue,
  createSerializableBigInt: packValue,
  createSerializableHostObject: packValue,
  createSerializableUndefined: () => packValue(undefined),
  createSerializableNull: () => packValue(null),
  createSerializableObject: packObject,
  createSerializableArray: packArray,
  createSerializableMap: (keys, values) =>
    pack(() => new Map(keys.map((key, index) => [unpack(key), unpack(values[index])]))),
  createSerializableSet: (values) => pack(() => new Set(values.map(unpack))),
  createSerializableError: (name, message, stack) => pack(() => Object.assign(new Error(message), { name, stack })),
  createSerializableRegExp: (source, flags) => pack(() => new RegExp(source, flags)),
  createSerializableTurboModuleLike: (props, proto) =>
    pack(() => Object.setPrototypeOf(contentOf(packObject(props)).make(), proto)),
  createSerializableInitializer: packInitializer,
  createSerializableNonWorkletFunction: packFunction,
  createSerializableWorklet: packWorklet,
  createSerializableLEGACY: packAnything,
  createCustomSerializable: (data, type) => pack(() => here().__customSerializableUnpacker(unpack(data), type)),
  registerCustomSerializable(determine, packs, unpacks, type) {
    onSide(true, () => {
      const made = { determine: unpack(determine), pack: unpack(packs), unpack: unpack(unpacks) };
      ui.__customSerializationRegistry[type] = made;
    });
  },
  createShareable: packShareable,
  createSynchronizable: packSynchronizable,
  synchronizableGetDirty: (ref) => unpack(contentOf(ref).held),
  synchronizableGetBlocking: (ref) => unpack(contentOf(ref).held),
  synchronizableSetBlocking: (ref, value) => void (contentOf(ref).held = value),
  synchronizableLock: nothing,
  synchronizableUnlock: nothing,
  scheduleOnRN(work, args) {
    const content = packed.get(work);
    if (!content?.isFunction) throw new Error(`[Worklets] scheduleOnRN was given a function of the UI thread`);
    onApp(() => content.work(...(args === undefined ? [] : unpack(args))));
  },
  scheduleOnUI(ref) {
    const { contents } = contentOf(ref);
    addTimer(() => contents.forEach(({ make }) => onUI("scheduled work", () => make()())));
  },
  runOnUISync: runSync,
  runOnRuntimeSync: (runtime, ref) => runSync(ref),
  runOnRuntimeSyncWithId: (id, ref) => runSync(ref),
  createWorkletRuntime: () => ({}),
  handlePromise(settle, value) {
    const content = packed.get(settle);
    if (content?.isFunction) onApp(() => content.work(unpack(value)));
    else settle(unpack(value));
  },
  reportFatalErrorOnJS: (message, stack) => report("crash", `on the UI thread: ${message}\n${stack}`),
  getStaticFeatureFlag: flagOf,
  setDynamicFeatureFlag: nothing,
  getUIRuntimeHolder: () => ({}),
  getUISchedulerHolder: () => ({}),
};

Object.assign(ui, {
  __workletsModuleProxy: worklets,
  _createSerializableString: packValue,
  _createSerializableNumber: packValue,
  _createSerializableBoolean: packValue,
  _createSerializableBigInt: packValue,
  _createSerializableHostObject: packValue,
  _createSerializableUndefined: () => packValue(undefined),
  _createSerializableNull: () => packValue(null),
  _createSerializableArray: (array) => packArray(array),
  _createSerializableObject: packObject,
  _createSerializableWorklet: (object) => packWorklet(object),
  _createSerializableInitializer: packInitializer,
  _createSerializableSynchronizable(ref) {
    const copy = { __serializableRef: true };
    packed.set(copy, contentOf(ref));
    return copy;
  },
});

export function installWorklets() {
  globalThis.__workletsModuleProxy = worklets;
  return true;
}
