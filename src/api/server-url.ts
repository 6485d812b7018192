import * as v from "valibot";

import { IS_INTERNAL_BUILD, VEXOR_BASE_URL } from "@/platform/settings";
import { setCrashKey } from "@/utils/logger";
import { deviceStore } from "@/utils/stores";

type BackendState = {
  /** The base URL of the server that the user has chosen, without a slash at its end; null for the build's own. */
  url: string | null;
  setUrl: (url: string | null) => void;
};

export const useBackend = deviceStore<BackendState>()(
  (set) => ({
    url: null,
    setUrl: (url) => {
      set({ url });
      setServerCrashKey();
    },
  }),
  { name: "backend", kept: { url: v.nullable(v.string()) } },
);

/**
 * The server's base URL. A public build ignores a stored choice, because it has no screen to undo it: it may be
 * installed over an internal one.
 */
export function getVexorBaseUrl(): string {
  return (IS_INTERNAL_BUILD ? useBackend.getState().url : null) ?? VEXOR_BASE_URL;
}

function setServerCrashKey(): void {
  setCrashKey("backend", getVexorBaseUrl());
}
setServerCrashKey();
