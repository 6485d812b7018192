/*
 * Asks `Intl` anew at each call for the zone that dates are formatted in by default.
 */
import type * as device from "./time-zone";

export const deviceTimeZone: typeof device.deviceTimeZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone;
