import type * as native from "./performance";

export type { Trace } from "./performance";

export const startTrace: typeof native.startTrace = () => ({ putMetric: () => {}, stop: () => {} });
