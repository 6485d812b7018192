/*
 * Checks which typed addresses are kept, after trimming, and which are refused: no host, a scheme
 * in capitals, another scheme, an inner space, nothing.
 */
import { backendAddressOf } from "./backend-address";

test.each([
  [" http://10.0.2.2:8787/vexor/api// ", "http://10.0.2.2:8787/vexor/api"],
  ["https://", undefined],
  ["HTTPS://zephal.test", undefined],
  ["ftp://zephal.test", undefined],
  ["https://zephal.test/a b", undefined],
  ["", undefined],
])("%p is kept as %p", (text, address) => expect(backendAddressOf(text)).toBe(address));
