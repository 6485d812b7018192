/*
 * Turns the text of a flowchart into an SVG string in passes: the source is read line by line into
 * nodes and edges, the nodes are sorted into rows by depth, and the rows are centred so that links
 * and boxes can be written with final coordinates. Labels stay raw until they are written, so
 * widths are measured on the text that a reader sees.
 */
import { escapeHtml } from "../pages/escape-html.ts";

type Node = { id: string; label: string; isChoice: boolean };
type Edge = { from: string; to: string; label?: string };
type Placed = Node & { x: number; y: number; width: number };

/**
 * Captures four groups: the id, then a label in square, round or curly brackets, of which one at
 * most is set. STEP reads the link's own label as group 5, so another group here would shift
 * step[5].
 */
const NODE = String.raw`(\w+)(?:\[+"?([^\]"]+)"?\]+|\(+"?([^)"]+)"?\)+|\{+"?([^}"]+)"?\}+)?`;
/**
 * The lookahead leaves the target unread, so in "A --> B --> C" B ends the first step and starts
 * the second.
 */
const STEP = new RegExp(String.raw`^\s*${NODE}\s*(?:[-=.]+>?)(?:\|([^|]+)\|)?\s*(?=${NODE})`);
const LONE_NODE = new RegExp(String.raw`^\s*${NODE}\s*;?\s*$`);

const ROW = 96;
const HEIGHT = 44;
const GAP = 28;

function parse(source: string) {
  const nodes = new Map<string, Node>();
  const edges: Edge[] = [];
  const addNode = ([, id = "", square, round, choice]: RegExpExecArray) => {
    const label = square ?? round ?? choice;
    // A bare id never replaces a label: after "A[Start]", a later "A" changes nothing, while
    // "A[End]" does.
    if (label || !nodes.has(id)) nodes.set(id, { id, label: label ?? id, isChoice: choice !== undefined });
    return id;
  };
  for (const line of source.split("\n").slice(1)) {
    let rest = line;
    for (let step = STEP.exec(rest); step; step = STEP.exec(rest)) {
      const from = addNode(step);
      rest = rest.slice(step[0].length);
      const target = new RegExp(`^\\s*${NODE}`).exec(rest);
      if (target) edges.push({ from, to: addNode(target), label: step[5] });
    }
    const lone = LONE_NODE.exec(rest);
    if (lone) addNode(lone);
  }
  return { nodes, edges };
}

/**
 * Puts each node below all nodes that lead to it. The number of rounds is limited, since a chart may contain a cycle.
 */
function rowsOf(nodes: ReadonlyMap<string, Node>, edges: readonly Edge[]): Node[][] {
  const depth = new Map([...nodes.keys()].map((id) => [id, 0]));
  for (let round = 0; round < nodes.size; round++) {
    for (const { from, to } of edges) {
      const below = (depth.get(from) ?? 0) + 1;
      // The limit keeps a cycle from pushing its nodes down in every round.
      if (below < nodes.size && below > (depth.get(to) ?? 0)) depth.set(to, below);
    }
  }
  const rows: Node[][] = [];
  for (const node of nodes.values()) (rows[depth.get(node.id)!] ??= []).push(node);
  // A cycle can leave a depth empty: with A to B and A to A, both end at depth 1. Such holes must
  // go, since a row's index sets its height.
  return rows.filter(Boolean);
}

/** Draws a flowchart as SVG. Returns undefined for other kinds of diagrams. */
export function drawFlowchart(source: string): string | undefined {
  if (!/^\s*(graph|flowchart)\b/.test(source)) return undefined;
  const { nodes, edges } = parse(source.trim());
  const placed = new Map<string, Placed>();
  const rows = rowsOf(nodes, edges);
  const widthOf = ({ label }: Node) => Math.max(90, label.length * 8.2 + 36);
  // Starts at -GAP because a row has one gap fewer than nodes: two boxes of 90 give 208.
  const rowWidth = (row: readonly Node[]) => row.reduce((sum, node) => sum + widthOf(node) + GAP, -GAP);
  const width = Math.max(...rows.map(rowWidth)) + 2 * GAP;
  rows.forEach((row, at) => {
    let x = (width - rowWidth(row)) / 2;
    for (const node of row) {
      // x is the middle of the box, but y is its top edge.
      placed.set(node.id, { ...node, x: x + widthOf(node) / 2, y: GAP + at * ROW, width: widthOf(node) });
      x += widthOf(node) + GAP;
    }
  });

  const lines = edges.map(({ from, to, label = "" }) => {
    const [start, end] = [placed.get(from)!, placed.get(to)!];
    const [top, bottom] = [start.y + HEIGHT, end.y - 4];
    const middle = (top + bottom) / 2;
    const text = `<text x="${(start.x + end.x) / 2 + 8}" y="${middle + 4}" class="label">${escapeHtml(label)}</text>`;
    return `<path d="M${start.x} ${top}C${start.x} ${middle} ${end.x} ${middle} ${end.x} ${bottom}" marker-end="url(#tip)"/>${text}`;
  });
  const boxes = [...placed.values()].map(
    ({ x, y, width: boxWidth, label, isChoice }) =>
      `<rect x="${x - boxWidth / 2}" y="${y}" width="${boxWidth}" height="${HEIGHT}" rx="${isChoice ? HEIGHT / 2 : 10}"/>` +
      `<text x="${x}" y="${y + HEIGHT / 2 + 5}" text-anchor="middle">${escapeHtml(label)}</text>`,
  );
  const tip =
    '<marker id="tip" viewBox="0 0 8 8" refX="6" refY="4" markerWidth="7" markerHeight="7" orient="auto"><path d="M0 0L8 4L0 8z" class="tip"/></marker>';
  // Below the last row only a margin is needed: two rows give 56 + 192 - 52 = 196, and the last
  // box ends at 168.
  const size = `viewBox="0 0 ${width} ${GAP * 2 + rows.length * ROW - (ROW - HEIGHT)}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}><defs>${tip}</defs>${lines.join("")}${boxes.join("")}</svg>`;
}
