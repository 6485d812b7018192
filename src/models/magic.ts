import { useMutation } from "@tanstack/react-query";
import * as v from "valibot";

import { MO, withCallbacks } from "@/api/mutations";
import { useUserSettings, type SettingsChange } from "@/api/user-settings";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { accountStore } from "@/utils/stores";

import { useModel } from "./model-store";

/** Represents magic in the list of models: the server picks the best model for each message. */
export const MAGIC_MODEL = { id: "auto" } as const;

type MagicState = {
  /** The number of chats started since magic was switched off. */
  offNewChats: number;
  setOffNewChats: (offNewChats: number) => void;
};

export const useMagic = accountStore<MagicState>()(
  (set) => ({ offNewChats: 0, setOffNewChats: (offNewChats) => set({ offNewChats }) }),
  {
    name: "magic",
    kept: { offNewChats: v.number() },
  },
);

/** Reads and changes the account's setting for magic. */
export function useMagicSwitch() {
  const { data: settings } = useUserSettings();
  // A callback given to `mutate` would not be called after the picker has closed.
  const { mutate } = useMutation(
    withCallbacks(MO.UserSettingsUpdate, {
      onError: (failure, { body }: SettingsChange) =>
        logger.error(failure, "ERROR/MODEL/AUTO_TOGGLE_FAILED", { next: body.zephalMagic?.isEnabled }),
    }),
  );
  const isDefaulted = useModel((state) => state.isMagicDefaulted);
  const isEnabled = settings?.zephalMagic?.isEnabled ?? false;
  const isLoaded = settings !== undefined;
  // Before that, magic may be on, or about to be switched on by default, although it doesn't seem so here.
  const isSettled = isLoaded && isDefaulted;

  function setEnabled(next: boolean) {
    if (isSettled && next === isEnabled) return;
    useModel.getState().markMagicDefaulted();
    analytics.track({ name: "toggle_zephal_magic", parameters: { is_enabled: next } });
    mutate({ body: { zephalMagic: { isEnabled: next } } });
  }
  return { isEnabled, isLoaded, isSettled, setEnabled };
}
