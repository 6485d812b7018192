import { lazy, type ComponentType } from "react";

import { logger } from "./logger";

const RETRY_MS = 3000;

/** Loads a part of the app's code, which a browser has to fetch. Tries until it succeeds, also without a network. */
export async function loadCode<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let tries = 1; ; tries++) {
    try {
      return await load();
    } catch (failure) {
      if (tries === 1) logger.warn({ failure: String(failure) }, "WARN/APP/CODE_NOT_LOADED");
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

/** A view whose code is loaded when it is first shown. Until then the `<Suspense>` around it shows its fallback. */
export const lazyView = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await loadCode(load) }));
