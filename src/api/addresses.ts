import * as v from "valibot";

import { IS_INTERNAL_BUILD, VEXOR_BASE_URL } from "@/platform/settings";
import { setCrashKey } from "@/utils/logger";
import { deviceStore } from "@/utils/stores";

type BackendState = {
  /** The base address of another backend than the build's own, without a slash at its end. */
  url: string | null;
  setUrl: (url: string | null) => void;
};

export const useBackend = deviceStore<BackendState>()(
  (set) => ({
    url: null,
    setUrl: (url) => {
      set({ url });
      noteBackend();
    },
  }),
  { name: "backend", kept: { url: v.nullable(v.string()) } },
);

/** Where the service is right now. A build for the public has no way to undo a stored choice, so it follows none. */
export function getVexorBaseUrl(): string {
  return (IS_INTERNAL_BUILD ? useBackend.getState().url : null) ?? VEXOR_BASE_URL;
}

function noteBackend(): void {
  setCrashKey("backend", getVexorBaseUrl());
}
noteBackend();
