/*
 * Encodes pictures as PNG with nothing but zlib: a callback gives the colour of each pixel, and
 * the rows are compressed and wrapped in chunks. Colours stay between 0 and 1 until drawPng turns
 * them into bytes. Finished images are held in one map for all callers of drawOnce, so their keys
 * must not clash.
 */
import { crc32, deflateSync } from "node:zlib";

/** Red, green, blue and opacity, each from 0 to 1. */
export type Colour = readonly [red: number, green: number, blue: number, opacity?: number];

/**
 * Leaves out the opacity, which mix and drawPng then read as 1.
 */
export const hex = (code: string): Colour =>
  [1, 3, 5].map((at) => parseInt(code.slice(at, at + 2), 16) / 255) as unknown as Colour;

export const mix = (from: Colour, to: Colour, share: number): Colour => {
  // Callers pass shares far outside 0 to 1 and rely on this clamp.
  const part = Math.min(1, Math.max(0, share));
  const [r, g, b, a = 1] = from;
  const [toR, toG, toB, toA = 1] = to;
  return [r + (toR - r) * part, g + (toG - g) * part, b + (toB - b) * part, a + (toA - a) * part];
};

function chunk(name: string, data: Uint8Array): Buffer {
  const body = Buffer.concat([Buffer.from(name, "latin1"), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  // The checksum covers the name and the data, but not the length.
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}

export function drawPng(width: number, height: number, colourAt: (x: number, y: number) => Colour): Uint8Array {
  // Each row starts with one extra byte for its filter. It stays 0, meaning none.
  const stride = width * 4 + 1;
  const rows = Buffer.alloc(stride * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const [r, g, b, a = 1] = colourAt(x, y);
      const at = y * stride + 1 + x * 4;
      rows[at] = Math.round(r * 255);
      rows[at + 1] = Math.round(g * 255);
      rows[at + 2] = Math.round(b * 255);
      rows[at + 3] = Math.round(a * 255);
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 6], 8); // eight bits a channel, with opacity
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk("IHDR", header),
    chunk("IDAT", deflateSync(rows, { level: 6 })),
    chunk("IEND", new Uint8Array()),
  ]);
}

const drawn = new Map<string, Uint8Array>();

/** Drawing takes a while, so each image is kept under its key. */
export const drawOnce = (key: string, draw: () => Uint8Array): Uint8Array =>
  drawn.get(key) ?? drawn.set(key, draw()).get(key)!;
