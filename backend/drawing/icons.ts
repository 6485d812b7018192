/*
 * Draws icons as PNG bytes from line art: a pixel's distance to the nearest stroke decides how
 * much ink it gets, on a diagonal gradient that is then cut to a rounded square. Content paths are
 * looked up in a fixed table, while a host name is turned into a letter and a colour. Both ways
 * end in drawIcon and keep the result through drawOnce, so a key has to tell apart whatever
 * changes the picture.
 */
import { type Colour, drawOnce, drawPng, hex, mix } from "./png.ts";
import { arc, distanceTo, letter, type Strokes } from "./strokes.ts";

/**
 * Both corner and width are measured in half sides of the picture, size in pixels. The ink reaches
 * width to either side of a line, so the default of 0.085 gives strokes of about 11 pixels on an
 * icon of 128.
 */
type Icon = { mark: Strokes; from: string; to: string; corner?: number; width?: number; ink?: string; size?: number };

const line = (...points: (readonly [number, number])[]) => points;

/**
 * The 25 points run from -0.6 to 0.6, and the sine covers 12 radians, which is a little under two
 * full waves.
 */
const wave = (y: number) =>
  Array.from({ length: 25 }, (_, step) => [step / 20 - 0.6, y + 0.1 * Math.sin(step / 2)] as const);

const MARKS = {
  moon: [[...arc(0, 0, 0.55, 40, 275), ...arc(0.28, -0.2, 0.42, 260, 55)]],
  arches: [arc(0, 0.35, 0.72, 180, 360), arc(0, 0.35, 0.42, 180, 360), arc(0, 0.35, 0.1, 180, 360)],
  verse: [line([-0.5, -0.4], [0.5, -0.4]), line([-0.5, 0], [0.2, 0]), line([-0.5, 0.4], [0.5, 0.4])],
  haiku: [line([-0.25, -0.4], [0.25, -0.4]), line([-0.5, 0], [0.5, 0]), line([-0.25, 0.4], [0.25, 0.4])],
  twins: [
    line([-0.25, -0.4], [-0.25, 0.4]),
    line([0.25, -0.4], [0.25, 0.4]),
    arc(0, -1.05, 0.8, 55, 125),
    arc(0, 1.05, 0.8, 235, 305),
  ],
  wind: [
    [...line([-0.6, -0.15], [0.2, -0.15]), ...arc(0.2, -0.35, 0.2, 90, -140)],
    [...line([-0.6, 0.2], [0.4, 0.2]), ...arc(0.4, 0.38, 0.18, -90, 140)],
  ],
  waves: [wave(-0.35), wave(0), wave(0.35)],
  sprout: [line([0, 0.6], [0, -0.1]), arc(0.45, -0.1, 0.45, 180, 280), arc(-0.45, 0.15, 0.45, 0, -100)],
  rings: [arc(-0.22, 0, 0.36, 0, 360), arc(0.22, 0, 0.36, 0, 360)],
  banana: [arc(0.15, -0.45, 0.85, 30, 165)],
  film: [
    line([-0.55, -0.4], [0.55, -0.4], [0.55, 0.4], [-0.55, 0.4], [-0.55, -0.4]),
    line([-0.15, -0.15], [0.2, 0], [-0.15, 0.15], [-0.15, -0.15]),
  ],
  play: [line([-0.3, -0.45], [0.45, 0], [-0.3, 0.45], [-0.3, -0.45])],
  fir: [
    line([0, -0.65], [0.35, -0.15], [-0.35, -0.15], [0, -0.65]),
    line([0, -0.15], [0.5, 0.4], [-0.5, 0.4], [0, -0.15]),
    line([0, 0.4], [0, 0.65]),
  ],
  backpack: [
    [...arc(0, -0.22, 0.36, 180, 360), ...line([0.36, 0.42], [0.3, 0.5], [-0.3, 0.5], [-0.36, 0.42], [-0.36, -0.22])],
    line([-0.22, 0.5], [-0.22, 0.16], [0.22, 0.16], [0.22, 0.5]),
    line([-0.14, -0.12], [0.14, -0.12]),
    arc(0, -0.58, 0.11, 180, 360),
    [...line([0.36, -0.05], [0.46, 0.05]), ...line([0.46, 0.35], [0.36, 0.4])],
    [...line([-0.36, -0.05], [-0.46, 0.05]), ...line([-0.46, 0.35], [-0.36, 0.4])],
  ],
} satisfies Record<string, Strokes>;

const product = (ink: string): Icon => ({
  mark: MARKS.backpack,
  from: "#F7F7F7",
  to: "#ECECEC",
  corner: 0,
  width: 0.035,
  ink,
  size: 400,
});

/** By the path below /content. */
const ICONS: Readonly<Record<string, Icon>> = {
  "zephal.png": { mark: letter("Z"), from: "#A78BFA", to: "#5B21B6", corner: 1, width: 0.11 },
  "icons/models/luna.png": { mark: MARKS.moon, from: "#10B981", to: "#065F46" },
  "icons/models/opus.png": { mark: MARKS.arches, from: "#E07A5F", to: "#9A3412" },
  "icons/models/sonnet.png": { mark: MARKS.verse, from: "#E8956D", to: "#B4532A" },
  "icons/models/haiku.png": { mark: MARKS.haiku, from: "#F2B38B", to: "#C2683A" },
  "icons/models/gemini.png": { mark: MARKS.twins, from: "#60A5FA", to: "#4338CA" },
  "icons/models/mistral.png": { mark: MARKS.wind, from: "#FBBF24", to: "#DC2626" },
  "icons/models/deepseek.png": { mark: MARKS.waves, from: "#38BDF8", to: "#1D4ED8" },
  "icons/models/qwen.png": { mark: MARKS.rings, from: "#A78BFA", to: "#6D28D9" },
  "icons/cms/seedance.png": { mark: MARKS.sprout, from: "#34D399", to: "#0F766E" },
  "icons/cms/openai.png": { mark: MARKS.moon, from: "#3F3F46", to: "#18181B" },
  "icons/cms/nano_banana.png": { mark: MARKS.banana, from: "#FDE68A", to: "#FACC15", width: 0.15, ink: "#713F12" },
  "icons/cms/kling_v3.png": { mark: MARKS.film, from: "#22D3EE", to: "#0E7490" },
  "icons/cms/veo_3_1.png": { mark: MARKS.play, from: "#93C5FD", to: "#2563EB" },
  "icons/cms/black_forest_labs_dark_v2.png": { mark: MARKS.fir, from: "#3F6212", to: "#14532D" },
  "products/ridge.png": product("#0F766E"),
  "products/daymaker.png": product("#B45309"),
  "products/old-town.png": product("#44403C"),
};

/**
 * White rather than black, because mix blends the colour channels along with the opacity, and
 * black would darken the smoothed edge.
 */
const clear: Colour = [1, 1, 1, 0];

function drawIcon({ mark, from, to, corner = 0.44, width = 0.085, ink = "#FFFFFF" }: Icon, size: number): Uint8Array {
  const [fromColour, toColour, inkColour] = [hex(from), hex(to), hex(ink)];
  /** How much of a pixel an edge at this distance covers. Smooths the edges. */
  const cover = (distance: number) => 0.5 - (distance * size) / 2;
  return drawPng(size, size, (column, row) => {
    // Takes the middle of the pixel and maps it to the range of the strokes: at 128 pixels, column
    // 0 becomes about -0.992 and column 127 about 0.992.
    const [x, y] = [((column + 0.5) / size) * 2 - 1, ((row + 0.5) / size) * 2 - 1];
    // How far the pixel lies beyond the centre of the nearest corner's circle. Both parts are 0 in
    // the middle, one counts along a straight side, and both count in a corner, which makes it
    // round. A corner of 1 gives a full circle.
    const [overX, overY] = [Math.max(0, Math.abs(x) - 1 + corner), Math.max(0, Math.abs(y) - 1 + corner)];
    // The share runs from 0 at the top left to 1 at the bottom right.
    const ground = mix(fromColour, toColour, (x + y + 2) / 4);
    // In these units half a pixel is 1 / size, so cover falls from 1 to 0 within one pixel around
    // the edge. Further away it leaves that range, and mix clamps it.
    const drawn = mix(ground, inkColour, cover(distanceTo(mark, x, y) - width));
    // The cut comes last, so that it trims the strokes as well as the ground.
    return mix(clear, drawn, cover(Math.hypot(overX, overY) - corner));
  });
}

export function iconAt(path: string): Uint8Array | undefined {
  const icon = ICONS[path];
  // Nothing is drawn until a path is first asked for.
  return icon && drawOnce(path, () => drawIcon(icon, icon.size ?? 128));
}

const SITE_COLOURS = ["#2563EB", "#0F766E", "#B45309", "#BE123C", "#6D28D9", "#15803D", "#0E7490", "#334155"];

/** A site's initial on a colour of its own. */
export function siteIcon(host: string): Uint8Array {
  const name = host.replace(/^www\./, "");
  // The same host gets the same colour each time: "ab" sums to 97 + 98 = 195, and 195 % 8 = 3
  // picks the fourth.
  const sum = [...name].reduce((total, character) => total + character.charCodeAt(0), 0);
  const colour = SITE_COLOURS[sum % SITE_COLOURS.length]!;
  // The key holds the initial and the colour instead of the host, so hosts that agree in both
  // share one image. A character without a letter shape, such as a digit, is drawn as an O.
  return drawOnce(`site ${name[0]} ${colour}`, () =>
    drawIcon({ mark: letter(name[0] ?? ""), from: colour, to: colour, width: 0.1 }, 64),
  );
}
