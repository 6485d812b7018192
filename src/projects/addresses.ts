import { router, useNavigation, type Href } from "expo-router";

import { randomUUID } from "@/platform/device/random-uuid";

// Taps use `navigate`, which ignores the second of a double tap. What a request has made is opened with `push`, which
// puts it above whatever screen shows by then, also above another project or chat.

export const projectAddress = (id: string) => ({ pathname: "/project/[id]", params: { id } }) as const;

/** A saved chat of a project, or a new one under a fresh id. */
export const projectChatAddress = (id: string, chat: { chatId: string } | { newChat: string }) =>
  ({ pathname: "/project/[id]/chat", params: { id, ...chat } }) as const;

/**
 * Replaces this screen with one for what a request has made. If the user has gone on to another screen meanwhile, it
 * opens above that one. In place of the first screen it opens above a new chat: with no screen beneath it, the system's
 * back button would leave the app.
 */
export function useReplaceScreen(): (address: Href) => void {
  const navigation = useNavigation();
  return (address) => {
    if (!navigation.isFocused()) return router.push(address);
    if (router.canGoBack()) return router.replace(address);
    router.replace({ pathname: "/", params: { newChat: randomUUID() } });
    router.push(address);
  };
}
