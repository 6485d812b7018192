/** The data of each view, by the handle that the app holds. Copies of it on the UI thread lead to the same data. */
export const nativeState = new WeakMap();
export const dataOf = (handle) => nativeState.get(handle);

export function createNode(data) {
  const handle = {};
  nativeState.set(handle, data);
  return handle;
}

/** The views on the screen, by the tag of their root. */
export const surfaces = new Map();

/** The properties that animations have set, by the view's tag. */
export const animated = new Map();
export const animate = (tag, props) => void animated.set(tag, { ...animated.get(tag), ...props });

export const childrenOf = (node) => node.children.map(dataOf);
export const textOfNode = (node) =>
  node.name === "RCTRawText" ? node.props.text : childrenOf(node).map(textOfNode).join("");

/** All views, each before its children. */
export function* everyNode(nodes = [...surfaces.values()].flat().map(dataOf)) {
  for (const node of nodes) {
    yield node;
    yield* everyNode(childrenOf(node));
  }
}

/** The view with this tag, as it is on the screen now. */
export function currentNode(tag) {
  for (const node of everyNode()) if (node.tag === tag) return node;
}
