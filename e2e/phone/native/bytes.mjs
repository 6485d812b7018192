/*
 * Converts between base64, bytes and text in plain JavaScript. Decoding runs inside `natively`, so
 * its time isn't charged to the app.
 */
import { natively } from "./link.mjs";

const LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

export const bytesOf = (base64) => natively(() => decodeBase64(base64));

function decodeBase64(base64) {
  const digits = base64.replace(/=+$/, "");
  const bytes = new Uint8Array(Math.floor((digits.length * 3) / 4));
  let [bits, value, at] = [0, 0, 0];
  for (const digit of digits) {
    value = (value << 6) | LETTERS.indexOf(digit);
    bits += 6;
    // “TWE=” has 3 digits, so 2 bytes: 18 bits give 77 and 97, and the last 2 bits are dropped.
    if (bits >= 8) bytes[at++] = (value >> (bits -= 8)) & 255;
  }
  return bytes;
}

/** Decodes UTF-8 with functions that every JavaScript engine has. */
export const textOf = (bytes) =>
  natively(() => decodeURIComponent(Array.from(bytes, (byte) => `%${byte.toString(16).padStart(2, "0")}`).join("")));

export function joined(chunks) {
  const whole = new Uint8Array(chunks.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const chunk of chunks) {
    whole.set(chunk, at);
    at += chunk.length;
  }
  return whole;
}
