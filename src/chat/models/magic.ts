import { useMutation, useQuery } from "@tanstack/react-query";
import { useNavigationContainerRef } from "expo-router";
import { create } from "zustand";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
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

/** The account's switch for automatic model choice. */
export function useAutoModel() {
  const { data: settings } = useQuery(QO.UserSettings);
  const { mutate } = useMutation(MO.UserSettingsUpdate);
  const isEnabled = settings?.zephalMagic?.isEnabled ?? false;

  function setEnabled(next: boolean) {
    if (next === isEnabled) return;
    analytics.track({ name: "toggle_zephal_magic", parameters: { is_enabled: next } });
    mutate(
      { body: { zephalMagic: { isEnabled: next } } },
      { onError: (failure) => logger.error(failure, "ERROR/MODEL/AUTO_TOGGLE_FAILED", { next }) },
    );
  }
  return { isEnabled, isLoaded: settings !== undefined, setEnabled };
}

type NavigationState = NonNullable<ReturnType<ReturnType<typeof useNavigationContainerRef>["getRootState"]>>;

function focusedRoute(state: NavigationState) {
  let route = state.routes[state.index];
  while (route?.state) route = route.state.routes.at(route.state.index ?? -1) as typeof route;
  return route;
}

/** Gives an action to run just before a new chat is started: the third one turns automatic choice on again. */
export function useCountNewChatForMagic(): () => void {
  const { isEnabled, isLoaded } = useAutoModel();
  const { mutate } = useMutation(MO.UserSettingsUpdate);
  const navigation = useNavigationContainerRef();

  return () => {
    if (!isLoaded || isEnabled) return;
    const route = focusedRoute(navigation.getRootState());
    const isStored = Boolean((route?.params as { chatId?: string } | undefined)?.chatId);
    if (route?.name === "index" && !isStored && !useCurrentChat.getState().chatId) return;

    const { offNewChats, setOffNewChats } = useMagic.getState();
    const count = offNewChats + 1;
    if (count < NEW_CHATS_UNTIL_ON) return setOffNewChats(count);
    setOffNewChats(0);
    logger.info({ count }, "INFO/MODEL/MAGIC_AUTO_ENABLED");
    mutate(
      { body: { zephalMagic: { isEnabled: true } } },
      { onError: (failure) => logger.error(failure, "ERROR/MODEL/MAGIC_AUTO_ENABLE_FAILED") },
    );
  };
}
