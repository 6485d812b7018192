import type * as device from "./app-check";

export const getAppCheckToken: typeof device.getAppCheckToken = async () => null;
