/*
 * Uses the browser's own generator, which exists only in secure contexts such as HTTPS.
 */
import type * as device from "./random-uuid";

export const randomUUID: typeof device.randomUUID = () => crypto.randomUUID();
