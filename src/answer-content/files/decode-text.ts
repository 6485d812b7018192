/** The characters from 0x80 to 0x9f. Codes that Windows-1252 leaves undefined stay control characters. */
const WINDOWS_1252 = "€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9dž\x9f";

function fromCharCodes(length: number, codeAt: (index: number) => number): string {
  let text = "";
  for (let index = 0; index < length; index++) text += String.fromCharCode(codeAt(index));
  return text;
}

function decodeWindows1252(bytes: Uint8Array): string {
  const text = fromCharCodes(bytes.length, (index) => bytes[index]!);
  return text.replace(/[\x80-\x9f]/g, (character) => WINDOWS_1252[character.charCodeAt(0) - 0x80]!);
}

/**
 * The text of a file in UTF-8, UTF-16 or Windows-1252. Android's own decoder reads only UTF-8. `isCut` means that the
 * bytes are the beginning of a file and may end within a character.
 */
export function decodeText(bytes: Uint8Array, isCut: boolean): string {
  const [first = 0, second = 0] = bytes;
  const byteOrderMark = (first << 8) | second;
  if (byteOrderMark === 0xfffe || byteOrderMark === 0xfeff) {
    const [high, low] = byteOrderMark === 0xfeff ? [0, 1] : [1, 0];
    const units = bytes.subarray(2);
    return fromCharCodes(units.length >> 1, (index) => (units[2 * index + high]! << 8) | units[2 * index + low]!);
  }
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes, { stream: isCut });
  } catch {
    return decodeWindows1252(bytes);
  }
}
