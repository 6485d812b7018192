import { router, useNavigation } from "expo-router";

// A tap navigates, so that the second of a double tap opens nothing more. What a request has made is pushed: it comes
// above whatever shows by then, also above another project or chat.

export const projectAddress = (id: string) => ({ pathname: "/project/[id]", params: { id } }) as const;

/** A stored chat of a project, or a new one under a fresh id. */
export const projectChatAddress = (id: string, chat: { chatId: string } | { newChat: string }) =>
  ({ pathname: "/project/[id]/chat", params: { id, ...chat } }) as const;

/** Shows a project in the place of this screen, or above the one that the user has gone to meanwhile. */
export function useProjectInPlace(): (id: string) => void {
  const navigation = useNavigation();
  return (id) => (navigation.isFocused() ? router.replace(projectAddress(id)) : router.push(projectAddress(id)));
}
