import { animated, childrenOf, textOfNode } from "./nodes.mjs";

export const screen = { width: 412, height: 915, scale: 2.625, fontScale: 1, densityDpi: 420 };

/** Where each view lies in the window, by its tag. */
export const frames = new Map();

const styleOf = (node) => ({ ...node.props, ...animated.get(node.tag) });
const WINDOW = /^(RNSScreen|RNSScreenStack|RNSScreenContentWrapper|RCTModalHostView)$/;

function measure(value, whole) {
  if (typeof value === "number") return value;
  return /%$/.test(value) && whole ? (parseFloat(value) / 100) * whole : undefined;
}

/**
 * Lays a view out in columns, rows and fixed sizes: enough for whoever asks for a size. Without `height` its content
 * decides.
 */
export function layOut(node, x, y, width, height) {
  const style = styleOf(node);
  const pad = (side, way) => style[`padding${side}`] ?? style[`padding${way}`] ?? style.padding ?? 0;
  const isLoose = (one) => styleOf(one).position === "absolute";
  const grows = (one) => (styleOf(one).flex || styleOf(one).flexGrow || 0) > 0;
  const isFilling = isLoose(node) && style.top !== undefined && style.bottom !== undefined;
  const own = { x, y, width: measure(style.width, width) ?? width, height: 0 };
  const known = WINDOW.test(node.name)
    ? screen.height
    : (measure(style.height, height) ?? (isFilling || grows(node) ? height : undefined));
  const children = childrenOf(node);
  let used = 0;
  if (/^RCT(Text|VirtualText|Paragraph)$/.test(node.name)) {
    const size = style.fontSize || 14;
    const lines = Math.max(1, Math.ceil((textOfNode(node).length * size * 0.5) / Math.max(own.width, 1)));
    used = Math.min(lines, style.numberOfLines || lines) * (style.lineHeight || size * 1.3);
    for (const child of children) layOut(child, x, y, own.width, used);
  } else {
    const inner = node.name === "RCTScrollView" ? undefined : known;
    const solid = children.filter((child) => !isLoose(child));
    const innerWidth = own.width - pad("Left", "Horizontal") - pad("Right", "Horizontal");
    let [left, top] = [x + pad("Left", "Horizontal"), y + pad("Top", "Vertical")];
    for (const child of children) {
      if (isLoose(child)) {
        const place = styleOf(child);
        const [looseX, looseY] = [measure(place.left, own.width) ?? 0, measure(place.top, inner) ?? 0];
        layOut(child, x + looseX, y + looseY, own.width, inner);
      } else if (style.flexDirection === "row") {
        const size = layOut(child, left, top, Math.max(own.width / solid.length, 1), inner);
        left += size.width;
        used = Math.max(used, size.height);
      } else {
        const share = inner && grows(child) ? Math.max(inner - used, 0) / solid.filter(grows).length : inner;
        const size = layOut(child, left, top, innerWidth, share);
        top += size.height;
        used += size.height;
      }
    }
    used += pad("Top", "Vertical") + pad("Bottom", "Vertical");
  }
  own.height = Math.max(known ?? used, measure(style.minHeight, height) || 0);
  frames.set(node.tag, own);
  return own;
}
