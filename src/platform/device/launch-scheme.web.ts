/*
 * Browsers take any scheme and ignore it; the promise simply resolves.
 */
import type * as device from "./launch-scheme";

export const setLaunchScheme: typeof device.setLaunchScheme = async () => {};
