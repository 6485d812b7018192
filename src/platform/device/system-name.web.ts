/*
 * Gives one fixed name, without a version as on Android.
 */
import type * as device from "./system-name";

export const systemName: typeof device.systemName = () => "browser";
