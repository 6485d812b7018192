import { lazy, type ComponentType } from "react";

import { logger } from "./logger";

const RETRY_MS = 3000;

/** Loads code that a browser may have to fetch. Without a network it waits for one: there is nothing to go on with. */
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

/** A view whose code is loaded when it is first shown. Until then its `<Suspense>` decides what stands there. */
export const lazyView = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await loadCode(load) }));
