import { addTimer } from "./clock.mjs";
import { now, report } from "./link.mjs";
import { announcements, appModule, emitDeviceEvent } from "./modules.mjs";
import { childrenOf, currentNode, dataOf, everyNode, surfaces, textOfNode } from "./nodes.mjs";
import { stores } from "./storage.mjs";
import { fire, focused, frameOfNode } from "./views.mjs";

const labelOf = ({ props }) => props.accessibilityLabel || props["aria-label"] || "";
const isText = ({ name }) => name === "RCTText" || name === "RCTParagraph";
const isHidden = ({ props }) =>
  props.accessibilityElementsHidden || props.importantForAccessibility === "no-hide-descendants";

/**
 * The screen as a screen reader presents it: texts, labels and fields, one a line and indented like the views. The
 * texts that the app has announced come last.
 */
function screenText() {
  const lines = [];
  const visit = (node, depth) => {
    if (isHidden(node)) return;
    const { props, name } = node;
    const role = props.accessibilityRole || props.role;
    const actions = (props.accessibilityActions ?? []).map(({ name }) => name);
    const live = props.accessibilityLiveRegion;
    const parts = [
      role && role !== "none" && `[${role}]`,
      actions.length > 0 && `{${actions}}`,
      live && live !== "none" && `(${live})`,
      labelOf(node) && JSON.stringify(labelOf(node)),
      isText(node) && textOfNode(node),
      /TextInput/.test(name) && `<${props.placeholder || ""}> ${props.text ?? ""}`,
    ].filter(Boolean);
    if (parts.length > 0) lines.push(" ".repeat(depth) + parts.join(" "));
    if (!isText(node)) for (const child of childrenOf(node)) visit(child, depth + (parts.length > 0 ? 1 : 0));
  };
  for (const root of [...surfaces.values()].flat()) visit(dataOf(root), 0);
  return [...lines, ...announcements.map((text) => `Said: ${text}`)].join("\n");
}

/** The view with this text or label. Of several the last, which lies above the others. */
function find(label) {
  const says = (node) =>
    labelOf(node) === label || node.props.placeholder === label || (isText(node) && textOfNode(node) === label);
  const found = [...everyNode()].findLast(says);
  if (!found) report("missing", label);
  return found;
}

function touch(node, type) {
  const { x, y, width, height } = frameOfNode(node);
  const point = {
    identifier: 0,
    target: node.tag,
    pageX: x + width / 2,
    pageY: y + height / 2,
    locationX: 5,
    locationY: 5,
    timestamp: now(),
    force: 1,
  };
  const touches = type === "topTouchEnd" ? [] : [point];
  fire(node, type, { ...point, touches, changedTouches: [point] }, { isTouch: true });
}

/** Android gives the keys and the back button to an open dialog, and not to the views beneath it. */
const openDialog = () => [...everyNode()].findLast(({ name }) => name === "RCTModalHostView");

function enterText(field, text) {
  fire(field, "topChange", { text, eventCount: (field.props.mostRecentEventCount ?? 0) + 1 });
  fire(field, "topSelectionChange", { selection: { start: text.length, end: text.length } });
}

const POLL_MS = 50;
/** In total longer than the app ignores taps on something new. */
const IDLE_POLLS = 10;
const MAX_POLLS = 200;

/** Reports once timers have run on time for a moment: the app has then finished its work after the last touch. */
function reportWhenIdle(idle = 0, polls = 0) {
  const due = now() + POLL_MS;
  addTimer(() => {
    const isIdle = now() - due < POLL_MS / 2;
    if (idle === IDLE_POLLS || polls === MAX_POLLS) report("idle", "");
    else reportWhenIdle(isIdle ? idle + 1 : 0, polls + 1);
  }, POLL_MS);
}

/** What a test can do with the phone. */
export const ACTIONS = {
  run: () => appModule("AppRegistry").runApplication("main", { rootTag: 11, initialProps: {}, fabric: true }),
  wait: () => reportWhenIdle(),
  look: () => report("screen", screenText()),
  press({ label }) {
    const node = find(label);
    if (!node) return;
    touch(node, "topTouchStart");
    addTimer(() => touch(currentNode(node.tag) ?? node, "topTouchEnd"), 60);
  },
  type({ label, text }) {
    const node = find(label);
    if (!node) return;
    fire(node, "topFocus");
    enterText(node, text);
  },
  /** Types on in the field that has the keyboard. */
  typeOn({ text }) {
    const dialog = openDialog();
    const field = [...everyNode(dialog && [dialog])].find(({ tag }) => tag === focused.tag);
    if (field) enterText(field, (field.props.text ?? "") + text);
    else report("missing", "a field that has the keyboard");
  },
  hold({ label }) {
    const isHeld = (node) =>
      node.props.accessibilityActions?.some(({ name }) => name === "longpress") && textOfNode(node).includes(label);
    const held = [...everyNode()].findLast(isHeld);
    if (held) fire(held, "topAccessibilityAction", { actionName: "longpress" });
    else report("missing", label);
  },
  back() {
    const dialog = openDialog();
    if (dialog) fire(dialog, "topRequestClose");
    else emitDeviceEvent("hardwareBackPress", null);
  },
  /** Opens a link of another app. */
  open: ({ url }) => emitDeviceEvent("url", { url }),
  /** What would still be stored if the system ended the app now. */
  stored() {
    const values = [...stores].map(([id, store]) => [id, Object.fromEntries(store)]);
    report("value", JSON.stringify(Object.fromEntries(values)));
  },
  evaluate: ({ code }) => report("value", JSON.stringify((0, eval)(code))),
};
