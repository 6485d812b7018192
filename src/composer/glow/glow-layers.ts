import type { AppColorScheme } from "@/design/theme/appearance";

/** How far the glow's lower edge lies below the screen's. */
export const GLOW_OVERHANG = 40;
/** The space between the highest that a lobe could reach and the glow's upper edge. */
const HEADROOM = 36;
/** The share of the window that the glow reaches up. */
const GLOW_REACH = 0.72;

/** The glow is drawn this much brighter than it is at rest; the opacity of its view dims it. */
export const GLOW_LIFT = 1.55;

type Color = readonly [red: number, green: number, blue: number, alpha: number];
type Palette = { soft: Color; strong: Color };

const PALETTES: Readonly<Record<AppColorScheme, Palette>> = {
  dark: { soft: [154, 112, 240, 0.21], strong: [206, 150, 248, 0.36] },
  light: { soft: [127, 25, 215, 0.15], strong: [147, 42, 243, 0.27] },
};

/** Ellipses on the lower edge; places and widths in shares of the window's width. */
const LOBES = [
  { x: 0.5, width: 1.3, reach: 0.62, strength: 1.05 },
  { x: 0, width: 0.68, reach: 0.86, strength: 0.42 },
  { x: 1, width: 0.75, reach: 0.94, strength: 1.15 },
] as const;

const WASH_STRENGTH = 0.72;
const WASH_REACH = 150;

/** The positions of a gradient's colour stops. */
const STEPS = Array.from({ length: 15 }, (_, index) => index / 14);

const smooth = (t: number) => t * t * (3 - 2 * t);

/** The colour at a position of the gradient, from 0 to 1: it starts strong, becomes soft, and ends transparent. */
function colorAt({ soft, strong }: Palette, t: number, strength: number): string {
  const softness = Math.min(1, 1.6 * t);
  const mix = (channel: 0 | 1 | 2 | 3) => strong[channel] + (soft[channel] - strong[channel]) * softness;
  const alpha = Math.min(1, mix(3) * GLOW_LIFT) * strength * (1 - smooth(t));
  return `rgba(${Math.round(mix(0))}, ${Math.round(mix(1))}, ${Math.round(mix(2))}, ${alpha.toFixed(4)})`;
}

const lobesAt = (palette: Palette, width: number, edge: string, radiusOf: (reach: number) => number) =>
  LOBES.map(({ x, width: share, reach, strength }) => {
    const stops = STEPS.map((t) => `${colorAt(palette, t, strength)} ${(t * 100).toFixed(1)}%`);
    const size = `${Math.round(width * share)}px ${Math.round(radiusOf(reach))}px`;
    return `radial-gradient(ellipse ${size} at ${Math.round(width * x)}px ${edge}, ${stops.join(", ")})`;
  });

export const glowHeight = (windowHeight: number) => HEADROOM + Math.round(windowHeight * GLOW_REACH) + GLOW_OVERHANG;

/** The glow as a CSS image: a wash along the lower edge, over three ellipses that rise from it. */
export function lobesFor(scheme: AppColorScheme, width: number, height: number): string {
  const palette = PALETTES[scheme];
  const wash = STEPS.map((t) => {
    const place = t === 0 ? 0 : ((GLOW_OVERHANG + WASH_REACH * t) / height) * 100;
    return `${colorAt(palette, t, WASH_STRENGTH)} ${place.toFixed(2)}%`;
  });
  const lobes = lobesAt(palette, width, `${height}px`, (reach) => (height - HEADROOM) * reach);
  return [`linear-gradient(to top, ${wash.join(", ")})`, ...lobes].join(", ");
}

/** Continues the colours of the glow's lower edge below it, so that no edge shows when the keyboard moves it up. */
export function tailFor(scheme: AppColorScheme, width: number, windowHeight: number): string {
  const palette = PALETTES[scheme];
  const fill = colorAt(palette, 0, WASH_STRENGTH);
  const lobes = lobesAt(palette, width, "0px", () => 100 * windowHeight);
  return [`linear-gradient(to top, ${fill} 0%, ${fill} 100%)`, ...lobes].join(", ");
}
