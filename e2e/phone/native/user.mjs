import { addTimer } from "./clock.mjs";
import { now, tell } from "./link.mjs";
import { announcements, appModule, emitDeviceEvent } from "./modules.mjs";
import { childrenOf, currentNode, dataOf, everyNode, surfaces, textOfNode } from "./nodes.mjs";
import { stores } from "./storage.mjs";
import { fire, frameOfNode } from "./views.mjs";

const labelOf = ({ props }) => props.accessibilityLabel || props["aria-label"] || "";
const isText = ({ name }) => name === "RCTText" || name === "RCTParagraph";
const isHidden = ({ props }) =>
  props.accessibilityElementsHidden || props.importantForAccessibility === "no-hide-descendants";

/**
 * Texts, labels and fields as a screen reader meets them, one a line, indented as they are nested. At the end stands what
 * it has said by itself.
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

/** The last view that says it, since later ones lie above. */
function find(label) {
  const says = (node) =>
    labelOf(node) === label || node.props.placeholder === label || (isText(node) && textOfNode(node) === label);
  const found = [...everyNode()].findLast(says);
  if (!found) tell("missing", label);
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

const BEAT_MS = 50;
const QUIET_BEATS = 6;
const MOST_BEATS = 200;

/** Tells when the app has had little to do for a moment: by then it has drawn what the last touch did. */
function tellWhenQuiet(quiet = 0, beats = 0) {
  const due = now() + BEAT_MS;
  addTimer(() => {
    const isQuiet = now() - due < BEAT_MS / 2;
    if (quiet === QUIET_BEATS || beats === MOST_BEATS) tell("quiet", "");
    else tellWhenQuiet(isQuiet ? quiet + 1 : 0, beats + 1);
  }, BEAT_MS);
}

/** What a walk can do with the phone. */
export const ACTIONS = {
  run: () => appModule("AppRegistry").runApplication("main", { rootTag: 11, initialProps: {}, fabric: true }),
  wait: () => tellWhenQuiet(),
  look: () => tell("screen", screenText()),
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
    fire(node, "topChange", { text, eventCount: (node.props.mostRecentEventCount ?? 0) + 1 });
    fire(node, "topSelectionChange", { selection: { start: text.length, end: text.length } });
  },
  hold({ label }) {
    const isHeld = (node) =>
      node.props.accessibilityActions?.some(({ name }) => name === "longpress") && textOfNode(node).includes(label);
    const held = [...everyNode()].findLast(isHeld);
    if (held) fire(held, "topAccessibilityAction", { actionName: "longpress" });
    else tell("missing", label);
  },
  /** While a dialog is open, the system asks that and not the app. */
  back() {
    const dialog = [...everyNode()].findLast(({ name }) => name === "RCTModalHostView");
    if (dialog) fire(dialog, "topRequestClose");
    else emitDeviceEvent("hardwareBackPress", null);
  },
  /** A link of another app. */
  open: ({ url }) => emitDeviceEvent("url", { url }),
  /** What is left of the app when the system ends it. */
  stored() {
    const values = [...stores].map(([id, store]) => [id, Object.fromEntries(store)]);
    tell("value", JSON.stringify(Object.fromEntries(values)));
  },
  evaluate: ({ code }) => tell("value", JSON.stringify((0, eval)(code))),
};
