/*
 * Paints landscapes pixel by pixel from a few colours: a sky with a glowing light, and in front of
 * it ridges that shade from the far colour to the near one. The ridge heights depend on the column
 * alone, so they are worked out once before the pixels are drawn. Finished pictures are kept by
 * drawOnce under their name.
 */
import { type Colour, drawOnce, drawPng, hex, mix } from "./png.ts";

type Scene = {
  sky: [string, string];
  far: string;
  near: string;
  light: string;
  lightAt: [x: number, y: number];
  width?: number;
  height?: number;
};

/** Landscapes of hazy hills, by the name in the picture's address. */
const SCENES: Readonly<Record<string, Scene>> = {
  dawn: { sky: ["#2E3B6B", "#F7B28C"], far: "#C98E96", near: "#1E2340", light: "#FFE3B8", lightAt: [0.68, 0.42] },
  noon: { sky: ["#4E93D9", "#D8ECF7"], far: "#9DBFCF", near: "#1F4A3D", light: "#FFFFFF", lightAt: [0.3, 0.22] },
  dusk: { sky: ["#1B1440", "#E0607E"], far: "#7C3F77", near: "#140F2B", light: "#FFC27A", lightAt: [0.5, 0.5] },
  mist: {
    sky: ["#B9C7CC", "#EEF1EE"],
    far: "#BCC9C8",
    near: "#2F4A48",
    light: "#FFFFFF",
    lightAt: [0.75, 0.25],
    width: 600,
    height: 800,
  },
  night: {
    sky: ["#070B1F", "#24386B"],
    far: "#2A3F73",
    near: "#04060F",
    light: "#F3F1DC",
    lightAt: [0.25, 0.2],
    width: 960,
    height: 540,
  },
};

const RIDGES = 6;

/** The height of a ridge at a horizontal position, from 0 at the top to 1. Several waves together look natural. */
function ridgeAt(ridge: number, x: number): number {
  const base = 0.5 + ridge * 0.085;
  // Each wave is quicker and half as strong as the one before, so together they move a ridge by at
  // most about 0.107 from its base.
  const waves = [1.3, 2.9, 6.1, 13.7, 29].map(
    (pace, octave) => Math.sin(x * pace * 2 + ridge * 4.1 + octave * 1.7) / 2 ** octave,
  );
  return base - 0.055 * waves.reduce((sum, wave) => sum + wave, 0);
}

function drawScene({ sky, far, near, light, lightAt, width = 800, height = 600 }: Scene): Uint8Array {
  const [top, bottom, farColour, nearColour, lightColour] = [...sky, far, near, light].map(hex) as [
    Colour,
    Colour,
    Colour,
    Colour,
    Colour,
  ];
  const ridges = Array.from({ length: RIDGES }, (_, ridge) =>
    Array.from({ length: width }, (_, x) => ridgeAt(ridge, x / width)),
  );
  return drawPng(width, height, (column, row) => {
    const y = row / height;
    let ridge = RIDGES - 1;
    // Searches from the nearest ridge backwards, since the first one that reaches this pixel hides
    // the others. -1 means sky.
    while (ridge >= 0 && y < ridges[ridge]![column]!) ridge--;
    if (ridge >= 0) {
      const depth = (y - ridges[ridge]![column]!) * 2.2;
      // Distant ridges fade more into the haze: at a depth of 1 the farthest takes a share of 0.6,
      // the nearest 0.1.
      return mix(mix(farColour, nearColour, ridge / (RIDGES - 1)), bottom, depth * (1 - ridge / RIDGES) * 0.6);
    }
    // Scaled to picture heights in both directions, or the disc would be an ellipse.
    const distance = Math.hypot((column / width - lightAt[0]) * (width / height), y - lightAt[1]);
    const glow = 0.55 * Math.exp(-distance * 5);
    // The radius is 0.06 of the height, so 36 pixels of 600, with an edge two pixels soft.
    const disc = (0.06 - distance) * height * 0.5 + 0.5;
    return mix(mix(mix(top, bottom, y / 0.62), lightColour, glow), lightColour, disc);
  });
}

export function pictureOf(name: string): Uint8Array | undefined {
  const scene = SCENES[name];
  return scene && drawOnce(`picture ${name}`, () => drawScene(scene));
}
