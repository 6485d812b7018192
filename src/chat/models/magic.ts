import { useMutation, useQuery } from "@tanstack/react-query";
import { useNavigationContainerRef } from "expo-router";
import { create } from "zustand";

import { MO, withCallbacks } from "@/api/mutations";
import { QO } from "@/api/queries";
import type { UserSettings } from "@/api/records";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";
import { persisted } from "@/utils/persisted";

import { useCurrentChat } from "../store/current-chat";

export { AUTO_MODEL } from "./model-store";

const NEW_CHATS_UNTIL_ON = 3;

interface MagicState {
  /** How many new chats have been started since automatic choice was last on. */
  offNewChats: number;
  setOffNewChats: (offNewChats: number) => void;
}

export const useMagic = create<MagicState>()(
  persisted((set) => ({ offNewChats: 0, setOffNewChats: (offNewChats) => set({ offNewChats }) }), {
    name: "magic",
    scope: "account",
    version: 1,
    partialize: ({ offNewChats }) => ({ offNewChats }),
  }),
);

type SettingsChange = { body: UserSettings };

/** The account's switch for automatic model choice. */
export function useAutoModel() {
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

interface Route {
  name: string;
  params?: object;
  state?: NavigationState;
}

interface NavigationState {
  index?: number;
  routes: readonly Route[];
}

function focusedRoute({ index = -1, routes }: NavigationState): Route | undefined {
  const route = routes.at(index);
  return route?.state ? focusedRoute(route.state) : route;
}

/** Whether the home chat is shown and nothing has been said in it yet. */
function isOnUntouchedChat(state: NavigationState): boolean {
  const route = focusedRoute(state);
  const isStored = route?.params && "chatId" in route.params && Boolean(route.params.chatId);
  return route?.name === "index" && !isStored && !useCurrentChat.getState().chatId;
}

/** Gives an action to run just before a new chat is started: the third one turns automatic choice on again. */
export function useCountNewChatForMagic(): () => void {
  const { isEnabled, isLoaded } = useAutoModel();
  const navigation = useNavigationContainerRef();
  const { mutate } = useMutation(
    withCallbacks(MO.UserSettingsUpdate, {
      onError: (failure) => logger.error(failure, "ERROR/MODEL/MAGIC_AUTO_ENABLE_FAILED"),
    }),
  );

  return () => {
    if (!isLoaded || isEnabled || isOnUntouchedChat(navigation.getRootState())) return;
    const { offNewChats, setOffNewChats } = useMagic.getState();
    const count = offNewChats + 1;
    if (count < NEW_CHATS_UNTIL_ON) return setOffNewChats(count);
    setOffNewChats(0);
    logger.info({ count }, "INFO/MODEL/MAGIC_AUTO_ENABLED");
    mutate({ body: { zephalMagic: { isEnabled: true } } });
  };
}
