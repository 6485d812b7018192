import { LiteElement } from "mathjax-full/js/adaptors/lite/Element.js";

/** Where a group stands in its formula, and how large it is. */
type Place = { x: number; y: number; scale: number };

/** Elements with other attributes have a colour, a line or a font of their own. */
const PLAIN: Record<string, readonly string[]> = {
  g: ["transform"],
  path: ["transform", "d"],
  rect: ["transform", "x", "y", "width", "height"],
};
/** The lines and frames of tables get their look later. */
const TABLE_LINE = /^data-(?:line|frame)$/;

const isPlain = ({ kind, attributes }: LiteElement) =>
  kind in PLAIN &&
  Object.keys(attributes).every((name) =>
    name.startsWith("data-") ? !TABLE_LINE.test(name) : PLAIN[kind]!.includes(name),
  );

/** The place of an element within a group. Undefined if it is turned or stretched. */
function placeWithin({ x, y, scale }: Place, { attributes }: LiteElement): Place | undefined {
  for (const [, change, values = ""] of String(attributes.transform ?? "").matchAll(/(\w+)\(([^)]*)\)/g)) {
    const [first = 0, second] = values.split(/[, ]+/).map(Number);
    if (change === "translate") [x, y] = [x + scale * first, y + scale * (second ?? 0)];
    else if (change === "scale" && second === undefined) scale *= first;
    else return undefined;
  }
  return { x, y, scale };
}

const round = (length: number) => Math.round(length * 10) / 10;

/** The axes of the numbers after each command of an outline. */
const AXES: Record<string, string> = { M: "xy", L: "xy", T: "xy", Q: "xyxy", H: "x", V: "y", Z: "" };

const knownOutlines = new Map<string, string>();

/** Writes the outline of a glyph with distances instead of places, so that it can follow another one. */
function relativeOutline(outline: string, scale: number): string {
  const key = `${scale} ${outline}`;
  const known = knownOutlines.get(key);
  if (known !== undefined) return known;
  let start = { x: 0, y: 0 };
  let pen = start;
  let relative = "";
  for (const [, command = "", numbers = ""] of outline.matchAll(/([A-Z])([^A-Z]*)/g)) {
    const next = command === "Z" ? { ...start } : { ...pen };
    const distances = (numbers.match(/-?[\d.]+/g) ?? []).map((place, index) => {
      const axis = AXES[command]![index] as "x" | "y";
      next[axis] = round(Number(place) * scale);
      return round(next[axis] - pen[axis]);
    });
    relative += command.toLowerCase() + distances.join(" ");
    pen = next;
    if (command === "M") start = next;
  }
  knownOutlines.set(key, relative);
  return relative;
}

function outlineAt({ x, y, scale }: Place, { kind, attributes }: LiteElement): string {
  if (kind === "path") return `M${round(x)} ${round(y)}${relativeOutline(attributes.d, scale)}`;
  const length = (name: string) => scale * Number(attributes[name] ?? 0);
  const [width, height] = [round(length("width")), round(length("height"))];
  return `M${round(x + length("x"))} ${round(y + length("y"))}v${height}h${width}v${-height}z`;
}

/**
 * Makes one shape of neighbouring glyphs and fraction bars. A formula has dozens, and a phone would take long to show
 * each as a view of its own.
 */
export function mergeGlyphs(parent: LiteElement): void {
  const merged: LiteElement[] = [];
  let outline = "";
  function endShape() {
    if (outline) merged.push(new LiteElement("path", { d: outline }));
    outline = "";
  }
  function add(element: LiteElement, place: Place) {
    const ownPlace = isPlain(element) && placeWithin(place, element);
    if (ownPlace && element.kind === "g") {
      for (const child of element.children) add(child as LiteElement, ownPlace);
    } else if (ownPlace) {
      outline += outlineAt(ownPlace, element);
    } else {
      endShape();
      if (element.kind === "g" || element.kind === "svg") mergeGlyphs(element);
      const { x, y, scale } = place;
      const transform = `translate(${round(x)},${round(y)}) scale(${scale})`;
      const isMoved = x !== 0 || y !== 0 || scale !== 1;
      merged.push(isMoved ? new LiteElement("g", { transform }, [element]) : element);
    }
  }
  for (const child of parent.children) add(child as LiteElement, { x: 0, y: 0, scale: 1 });
  endShape();
  parent.children = merged;
}
