import { addTimer, inMicrotask } from "./clock.mjs";
import { define, natively, runGuarded } from "./link.mjs";
import { frames, layOut, screen } from "./layout.mjs";
import { animate, childrenOf, createNode, currentNode, dataOf, surfaces } from "./nodes.mjs";
import { sendToUI } from "./ui-events.mjs";

export { screen };
export const insets = { top: 24, right: 0, bottom: 24, left: 0 };

const PRIORITY = { touch: 1, usual: 16 };
let priority = PRIORITY.usual;
let dispatch = () => {};

/** The tag of the text field that was focused last. */
export const focused = { tag: 0 };

/** Sends an event of a view to the app, and to the worklets that listen for it on the UI thread. */
export function fire(node, type, payload = {}, { isTouch = false } = {}) {
  const event = { ...payload, target: node.tag };
  if (type === "topFocus") focused.tag = node.tag;
  sendToUI(node.tag, type, event);
  priority = isTouch ? PRIORITY.touch : PRIORITY.usual;
  runGuarded(`the event ${type} of ${node.name}`, () => dispatch(node.instance, type, event));
  priority = PRIORITY.usual;
}

const scrollEvent = (y, frame, content) => ({
  contentOffset: { x: 0, y },
  contentInset: { top: 0, bottom: 0, left: 0, right: 0 },
  contentSize: { width: content.width, height: content.height },
  layoutMeasurement: { width: frame.width, height: frame.height },
  zoomScale: 1,
  velocity: { x: 0, y: 0 },
});

/** The events that native views send when they first appear. */
const ON_SHOWN = {
  RNCSafeAreaProvider: (node) =>
    fire(node, "topInsetsChange", { insets, frame: { x: 0, y: 0, width: screen.width, height: screen.height } }),
  RNSScreen(node) {
    fire(node, "topWillAppear");
    fire(node, "topAppear");
  },
  RCTModalHostView: (node) => fire(node, "topShow"),
  RCTScrollView(node) {
    const frame = frames.get(node.tag);
    const [content] = childrenOf(node);
    fire(node, "topScroll", scrollEvent(0, frame, content ? frames.get(content.tag) : frame));
  },
};

const shown = new Set();
const sentLayouts = new Map();

function sendLayoutEvents(node, parent) {
  const { x, y, width, height } = frames.get(node.tag);
  const from = parent ? frames.get(parent.tag) : { x: 0, y: 0 };
  const layout = { x: x - from.x, y: y - from.y, width, height };
  const key = JSON.stringify(layout);
  if (node.props.onLayout && sentLayouts.get(node.tag) !== key) {
    sentLayouts.set(node.tag, key);
    addTimer(() => fire(node, "topLayout", { layout }));
  }
  if (!shown.has(node.tag)) {
    shown.add(node.tag);
    const sendFirstEvents = ON_SHOWN[node.name];
    if (sendFirstEvents) addTimer(() => sendFirstEvents(node));
  }
  for (const child of childrenOf(node)) sendLayoutEvents(child, node);
}

let isLayoutDue = false;
function layOutSoon(rootTag) {
  if (isLayoutDue) return;
  isLayoutDue = true;
  addTimer(() => {
    isLayoutDue = false;
    natively(() => {
      for (const root of surfaces.get(rootTag).map(dataOf)) {
        layOut(root, 0, 0, screen.width, screen.height);
        sendLayoutEvents(root);
      }
    });
  });
}

const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };
export const frameOfNode = (node) => frames.get(node?.tag) ?? NOWHERE;
export const frameOf = (handle) => frameOfNode(dataOf(handle));

const measuring = {
  measure(node, onResult) {
    const { x, y, width, height } = frameOf(node);
    addTimer(() => onResult(0, 0, width, height, x, y));
  },
  measureInWindow(node, onResult) {
    const { x, y, width, height } = frameOf(node);
    addTimer(() => onResult(x, y, width, height));
  },
  measureLayout(node, from, onFailure, onResult) {
    const [own, other] = [frameOf(node), frameOf(from)];
    addTimer(() => onResult(own.x - other.x, own.y - other.y, own.width, own.height));
  },
  getBoundingClientRect(node) {
    const { x, y, width, height } = frameOf(node);
    return [x, y, width, height];
  },
};

/** The native module that measures views for their refs. */
export const dom = {
  ...measuring,
  isConnected: () => true,
  getScrollPosition: () => [0, 0],
  getTagName: (node) => dataOf(node).name,
};

export function runCommand(handle, command, args) {
  const { tag, name } = dataOf(handle);
  const view = () => currentNode(tag) ?? dataOf(handle);
  if (/TextInput/.test(name) && (command === "focus" || command === "blur")) {
    addTimer(() => fire(view(), command === "focus" ? "topFocus" : "topBlur"));
  }
  if (name === "RCTScrollView" && command.startsWith("scrollTo")) {
    const frame = frames.get(tag);
    const content = frames.get(childrenOf(view())[0].tag);
    const lowest = Math.max(content.height - frame.height, 0);
    const y = command === "scrollToEnd" ? lowest : Math.min(Math.max(args[1], 0), lowest);
    for (const type of ["topScroll", "topMomentumScrollEnd"]) {
      addTimer(() => fire(view(), type, scrollEvent(y, frame, content)), 20);
    }
  }
}

const copy = (handle, changes) => createNode({ ...dataOf(handle), ...changes });

function mergedProps(handle, changes) {
  const merged = { ...dataOf(handle).props };
  for (const [name, value] of Object.entries(changes ?? {})) {
    if (value === null || value === undefined) delete merged[name];
    else merged[name] = value;
  }
  return merged;
}

define({
  nativeFabricUIManager: {
    ...measuring,
    createNode: (tag, name, rootTag, props, instance) =>
      createNode({ tag, name, props: { ...props }, instance, children: [] }),
    cloneNode: (node) => copy(node, {}),
    cloneNodeWithNewChildren: (node, children = []) => copy(node, { children: [...children] }),
    cloneNodeWithNewProps: (node, props) => copy(node, { props: mergedProps(node, props) }),
    cloneNodeWithNewChildrenAndProps(node, ...changes) {
      const children = changes.find(Array.isArray) ?? [];
      const props = changes.find((change) => !Array.isArray(change));
      return copy(node, { children: [...children], props: mergedProps(node, props) });
    },
    appendChild(parent, child) {
      dataOf(parent).children.push(child);
      return child;
    },
    createChildSet: () => [],
    appendChildToSet: (set, child) => void set.push(child),
    completeRoot(rootTag, set) {
      surfaces.set(rootTag, set);
      layOutSoon(rootTag);
    },
    registerEventHandler: (handler) => void (dispatch = handler),
    setIsJSResponder: () => {},
    findNodeAtPoint: (node, x, y, onFound) => onFound(null),
    getRelativeLayoutMetrics(node, from) {
      const [own, other] = [frameOf(node), frameOf(from)];
      return [own.x - other.x, own.y - other.y, own.width, own.height];
    },
    compareDocumentPosition: () => 0,
    findShadowNodeByTag_DEPRECATED: () => null,
    dispatchCommand: runCommand,
    setNativeProps: (node, props) => animate(dataOf(node).tag, props),
    sendAccessibilityEvent: () => {},
    configureNextLayoutAnimation: (config, onEnd) => inMicrotask(onEnd),
    unstable_getCurrentEventPriority: () => priority,
    unstable_DefaultEventPriority: PRIORITY.usual,
    unstable_DiscreteEventPriority: PRIORITY.touch,
    unstable_ContinuousEventPriority: 4,
    unstable_IdleEventPriority: 268435456,
  },
});
