import { inMicrotask } from "./clock.mjs";
import { settings } from "./link.mjs";
import { animate, animated, dataOf } from "./nodes.mjs";
import { listenOnUI, stopListeningOnUI } from "./ui-events.mjs";
import { frameOf, runCommand } from "./views.mjs";
import { contentOf, ui } from "./worklets.mjs";

function propOf(node, name) {
  const { tag, props } = dataOf(node);
  return String({ ...props, ...animated.get(tag) }[name]);
}

const IMPLEMENTATIONS = {
  registerEventHandler: (ref, names, tag) => listenOnUI({ worklet: contentOf(ref), names: [names].flat(), tag }),
  unregisterEventHandler: stopListeningOnUI,
  getViewProp: (node, name, onValue) => inMicrotask(() => onValue(propOf(node, name))),
  getStaticFeatureFlag: (name) => settings.flags[name] ?? false,
  subscribeForKeyboardEvents: () => 1,
  configureLayoutAnimationBatch: (batch) => batch.forEach(({ config }) => config && contentOf(config)),
  getSettledUpdates: () => [],
};

/** All other functions only animate views, which has no effect here. */
const reanimated = new Proxy(IMPLEMENTATIONS, { get: (implementations, name) => implementations[name] ?? (() => {}) });

export function installReanimated() {
  globalThis.__reanimatedModuleProxy = reanimated;
  Object.assign(ui, {
    _updateProps(operations) {
      for (const { shadowNodeWrapper, updates } of operations) animate(dataOf(shadowNodeWrapper).tag, updates);
    },
    _measure(node) {
      const { x, y, width, height } = frameOf(node);
      return { x: 0, y: 0, width, height, pageX: x, pageY: y };
    },
    _dispatchCommand: runCommand,
    _obtainProp: propOf,
    _maybeFlushUIUpdatesQueue() {},
    _setGestureState() {},
    _notifyAboutProgress() {},
    _notifyAboutEnd() {},
  });
  return true;
}
