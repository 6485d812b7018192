import { now } from "./link.mjs";
import { onUI } from "./worklets.mjs";

const listeners = new Map();
let lastListener = 0;

/** Registers a worklet for events of a view, or of any view with the tag -1. Returns the listener's id. */
export function listenOnUI(listener) {
  listeners.set(++lastListener, listener);
  return lastListener;
}

export const stopListeningOnUI = (id) => void listeners.delete(id);

/** Calls the worklets that listen for an event of this view. */
export function sendToUI(tag, type, event) {
  const name = type.replace(/^top/, "on");
  for (const { worklet, names, tag: wanted } of [...listeners.values()]) {
    if (!names.includes(name) || (wanted !== -1 && wanted !== tag)) continue;
    onUI(`the event ${name}`, () => worklet.make()(now(), { ...event, eventName: `${tag}${name}` }));
  }
}
