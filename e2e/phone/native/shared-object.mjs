import { runGuarded } from "./link.mjs";

export class EventEmitter {
  addListener(name, listener) {
    this.__listeners ??= new Map();
    if (!this.__listeners.has(name)) this.__listeners.set(name, new Set());
    this.__listeners.get(name).add(listener);
    return { remove: () => this.removeListener(name, listener) };
  }
  removeListener(name, listener) {
    this.__listeners?.get(name)?.delete(listener);
  }
  removeAllListeners(name) {
    this.__listeners?.delete(name);
  }
  emit(name, ...args) {
    for (const listener of [...(this.__listeners?.get(name) ?? [])]) {
      runGuarded(`the event ${name}`, () => listener.call(this, ...args));
    }
  }
  listenerCount(name) {
    return this.__listeners?.get(name)?.size ?? 0;
  }
  startObserving() {}
  stopObserving() {}
}

export class SharedObject extends EventEmitter {
  release() {}
}
