/*
 * Counts the new chats that are started while magic is off, and switches it on at the third. The
 * returned function reads the navigation state, the current chat and the stored count when it is
 * called, so it must run before the navigation changes them.
 */
import { useMutation } from "@tanstack/react-query";
import { useNavigationContainerRef } from "expo-router";

import { MO, withCallbacks } from "@/api/mutations";
import { useMagic, useMagicSwitch } from "@/models/magic";
import { logger } from "@/utils/logger";

import { useCurrentChat } from "./store/current-chat";

const NEW_CHATS_UNTIL_MAGIC = 3;

type Route = {
  name: string;
  params?: object;
  state?: NavigationState;
};

type NavigationState = {
  index?: number;
  routes: readonly Route[];
};

/**
 * Follows nested navigators down to the innermost route. Without an index the last route counts as
 * focused, through the default of -1.
 */
function focusedRoute({ index = -1, routes }: NavigationState): Route | undefined {
  const route = routes.at(index);
  return route?.state ? focusedRoute(route.state) : route;
}

/** Whether a new chat without any prompt is already on screen. */
function isOnEmptyChat(state: NavigationState): boolean {
  const route = focusedRoute(state);
  const isSaved = route?.params && "chatId" in route.params && Boolean(route.params.chatId);
  // The current chat is checked too: a chat begun here has no id in the params, yet is no longer
  // empty.
  return route?.name === "index" && !isSaved && !useCurrentChat.getState().chatId;
}

/** Returns a function to call before a new chat is opened. The third time without magic, it switches magic on. */
export function useCountNewChatForMagic(): () => void {
  const { isEnabled, isLoaded } = useMagicSwitch();
  const navigation = useNavigationContainerRef();
  const { mutate } = useMutation(
    withCallbacks(MO.UserSettingsUpdate, {
      onError: (failure) => logger.error(failure, "ERROR/MODEL/MAGIC_AUTO_ENABLE_FAILED"),
    }),
  );

  return () => {
    if (!isLoaded || isEnabled || isOnEmptyChat(navigation.getRootState())) return;
    const { offNewChats, setOffNewChats } = useMagic.getState();
    const count = offNewChats + 1;
    if (count < NEW_CHATS_UNTIL_MAGIC) return setOffNewChats(count);
    // Reset before the request is sent, so if that fails, three more new chats are needed for
    // another try.
    setOffNewChats(0);
    logger.info({ count }, "INFO/MODEL/MAGIC_AUTO_ENABLED");
    mutate({ body: { zephalMagic: { isEnabled: true } } });
  };
}
