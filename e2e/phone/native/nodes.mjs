/** What a view is, by the object that the app holds of it. Copies for the UI thread lead to the same. */
export const nativeState = new WeakMap();
export const dataOf = (handle) => nativeState.get(handle);

export function createNode(data) {
  const handle = {};
  nativeState.set(handle, data);
  return handle;
}

/** What stands on the screen, by the root's tag. */
export const surfaces = new Map();

/** What animations have set on views, by their tags. */
export const animated = new Map();
export const animate = (tag, props) => void animated.set(tag, { ...animated.get(tag), ...props });

export const childrenOf = (node) => node.children.map(dataOf);
export const textOfNode = (node) =>
  node.name === "RCTRawText" ? node.props.text : childrenOf(node).map(textOfNode).join("");

/** From the root down, each before what it holds. */
export function* everyNode(nodes = [...surfaces.values()].flat().map(dataOf)) {
  for (const node of nodes) {
    yield node;
    yield* everyNode(childrenOf(node));
  }
}

/** The view as it stands on the screen now. */
export function currentNode(tag) {
  for (const node of everyNode()) if (node.tag === tag) return node;
}
