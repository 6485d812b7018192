/** What Windows-1252 has in the place of the control characters from 0x80 on. Those that it leaves free stay. */
const WINDOWS_SIGNS = "€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9dž\x9f";

function fromCodes(length: number, codeAt: (index: number) => number): string {
  let text = "";
  for (let index = 0; index < length; index++) text += String.fromCharCode(codeAt(index));
  return text;
}

function fromWindows(bytes: Uint8Array): string {
  const text = fromCodes(bytes.length, (index) => bytes[index]!);
  return text.replace(/[\x80-\x9f]/g, (sign) => WINDOWS_SIGNS[sign.charCodeAt(0) - 0x80]!);
}

/** The text of a file, or of its beginning, which may end within a character. The phone's own decoder knows only UTF-8. */
export function decodeText(bytes: Uint8Array, isCut: boolean): string {
  const [first = 0, second = 0] = bytes;
  const mark = (first << 8) | second;
  if (mark === 0xfffe || mark === 0xfeff) {
    const [high, low] = mark === 0xfeff ? [0, 1] : [1, 0];
    const units = bytes.subarray(2);
    return fromCodes(units.length >> 1, (index) => (units[2 * index + high]! << 8) | units[2 * index + low]!);
  }
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes, { stream: isCut });
  } catch {
    return fromWindows(bytes);
  }
}
