/*
 * Works out approximate frames for the view tree, so that code which measures views gets plausible
 * numbers. `layOut` goes down the tree, hands each child a position and the space available, and
 * uses the height that comes back to place the next one. Each result is stored in `frames` under
 * the view's tag, where a new layout replaces it.
 */
import { animated, childrenOf, textOfNode } from "./nodes.mjs";

export const screen = { width: 412, height: 915, scale: 2.625, fontScale: 1, densityDpi: 420 };

/** The frame of each view in the window, by its tag. */
export const frames = new Map();

/**
 * Animated values come last, so they win over the props of the same name.
 */
const styleOf = (node) => ({ ...node.props, ...animated.get(node.tag) });
const FULL_SCREEN = /^(RNSScreen|RNSScreenStack|RNSScreenContentWrapper|RCTModalHostView)$/;

function measure(value, whole) {
  if (typeof value === "number") return value;
  // “50%” of 400 is 200. A percentage without a known whole, and words such as “auto”, give
  // undefined, so the caller's fallback applies.
  return /%$/.test(value) && whole ? (parseFloat(value) / 100) * whole : undefined;
}

/**
 * Lays out a view and its children. It knows columns, rows, margins of the content and fixed sizes, which is enough for
 * code that measures views. Without `height`, a view is as high as its content.
 */
export function layOut(node, x, y, width, height) {
  const style = styleOf(node);
  const paddingOf = (side, axis) => style[`padding${side}`] ?? style[`padding${axis}`] ?? style.padding ?? 0;
  const isAbsolute = (one) => styleOf(one).position === "absolute";
  const grows = (one) => (styleOf(one).flex || styleOf(one).flexGrow || 0) > 0;
  // An absolute view that is held at both top and bottom takes the height it is offered.
  const isFilling = isAbsolute(node) && style.top !== undefined && style.bottom !== undefined;
  const frame = { x, y, width: measure(style.width, width) ?? width, height: 0 };
  const ownHeight = FULL_SCREEN.test(node.name)
    ? screen.height
    : (measure(style.height, height) ?? (isFilling || grows(node) ? height : undefined));
  const children = childrenOf(node);
  let used = 0;
  if (/^RCT(Text|VirtualText|Paragraph)$/.test(node.name)) {
    const size = style.fontSize || 14;
    // Assumes that a letter is half as wide as the font size. 100 letters at size 14 need 700,
    // which makes 2 lines in a width of 350 and, at 18.2 each, a height of 36.4.
    const lines = Math.max(1, Math.ceil((textOfNode(node).length * size * 0.5) / Math.max(frame.width, 1)));
    used = Math.min(lines, style.numberOfLines || lines) * (style.lineHeight || size * 1.3);
    for (const child of children) layOut(child, x, y, frame.width, used);
  } else {
    // The content of a scroll view may be higher than the view, so its children get no height to
    // fill.
    const inner = node.name === "RCTScrollView" ? undefined : ownHeight;
    const inFlow = children.filter((child) => !isAbsolute(child));
    const innerWidth = frame.width - paddingOf("Left", "Horizontal") - paddingOf("Right", "Horizontal");
    let [left, top] = [x + paddingOf("Left", "Horizontal"), y + paddingOf("Top", "Vertical")];
    for (const child of children) {
      if (isAbsolute(child)) {
        const place = styleOf(child);
        // Absolute children are placed from the view's corner, ignoring its padding, and add
        // nothing to the height of the content.
        const [offsetX, offsetY] = [measure(place.left, frame.width) ?? 0, measure(place.top, inner) ?? 0];
        layOut(child, x + offsetX, y + offsetY, frame.width, inner);
      } else if (style.flexDirection === "row") {
        // Each child is offered an equal part of the row, but the next one starts where its real
        // width ends. The highest child sets the height of the row.
        const size = layOut(child, left, top, Math.max(frame.width / inFlow.length, 1), inner);
        left += size.width;
        used = Math.max(used, size.height);
      } else {
        // A growing child gets what the children before it have left over: below a header of 100
        // in a height of 800, a single one gets 700.
        const share = inner && grows(child) ? Math.max(inner - used, 0) / inFlow.filter(grows).length : inner;
        const size = layOut(child, left, top, innerWidth, share);
        top += size.height;
        used += size.height;
      }
    }
    used += paddingOf("Top", "Vertical") + paddingOf("Bottom", "Vertical");
  }
  frame.height = Math.max(ownHeight ?? used, measure(style.minHeight, height) || 0);
  frames.set(node.tag, frame);
  return frame;
}
