/*
 * Feeds raw bytes to decodeText and compares the text, covering byte order marks, strict UTF-8 and
 * the fallback to Windows-1252.
 */
import { decodeText } from "./decode-text";

const utf8 = (text: string) => [...new TextEncoder().encode(text)];
/**
 * In UTF-8 "€" takes three bytes and the line break one, so slice(0, -2) leaves two bytes of "€",
 * which a cut file drops.
 */
const TEXT = "Müller;5 €\n";

// Both UTF-16 rows with a mark decode in pairs; the spare 0x20 in the second is half a unit and is
// left out.
test.each<[string, number[], string, isCut?: boolean]>([
  ["UTF-8", utf8(TEXT), TEXT],
  ["UTF-8 with a byte order mark", [0xef, 0xbb, 0xbf, ...utf8(TEXT)], TEXT],
  ["UTF-8, cut within a character", utf8(TEXT).slice(0, -2), "Müller;5 ", true],
  ["UTF-16, the low byte first", [0xff, 0xfe, 0x4d, 0, 0xfc, 0, 0xac, 0x20], "Mü€"],
  ["UTF-16, the high byte first", [0xfe, 0xff, 0, 0x4d, 0, 0xfc, 0x20, 0xac, 0x20], "Mü€"],
  ["Windows-1252", [0x4d, 0xfc, 0x6c, 0x6c, 0x65, 0x72, 0x20, 0x80, 0x93, 0x94], "Müller €“”"],
  ["Windows-1252 with an accent at its end", [0x43, 0x61, 0x66, 0xe9], "Café"],
  ["nothing", [], ""],
])("reads %s", (_encoding, bytes, text, isCut = false) => expect(decodeText(Uint8Array.from(bytes), isCut)).toBe(text));
