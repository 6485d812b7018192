import { useMutation, useQuery } from "@tanstack/react-query";
import * as v from "valibot";

import { MO, withCallbacks } from "@/api/mutations";
import { QO } from "@/api/queries";
import type { UserSettings } from "@/api/records";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { accountStore } from "@/utils/stores";

/** Stands among the models for magic: the service picks the best one for each message. */
export const MAGIC_MODEL = { id: "auto" } as const;

type MagicState = {
  /** How many new chats have been started since magic was last on. */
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

type SettingsChange = { body: UserSettings };

/** The account's switch for magic. */
export function useMagicSwitch() {
  const { data: settings } = useQuery(QO.UserSettings);
  // Not a callback of the single call: that is forgotten when its view closes first.
  const { mutate } = useMutation(
    withCallbacks(MO.UserSettingsUpdate, {
      onError: (failure, { body }: SettingsChange) =>
        logger.error(failure, "ERROR/MODEL/AUTO_TOGGLE_FAILED", { next: body.zephalMagic?.isEnabled }),
    }),
  );
  const isEnabled = settings?.zephalMagic?.isEnabled ?? false;

  function setEnabled(next: boolean) {
    if (next === isEnabled) return;
    analytics.track({ name: "toggle_zephal_magic", parameters: { is_enabled: next } });
    mutate({ body: { zephalMagic: { isEnabled: next } } });
  }
  return { isEnabled, isLoaded: settings !== undefined, setEnabled };
}
