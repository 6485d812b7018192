import { router, useNavigation } from "expo-router";

const screenOf = (id: string) => ({ pathname: "/project/[id]", params: { id } }) as const;

export const openProject = (id: string) => router.push(screenOf(id));

/** A stored chat of a project, or a new one under a fresh id. */
export const openProjectChat = (id: string, chat: { chatId: string } | { newChat: string }) =>
  router.push({ pathname: "/project/[id]/chat", params: { id, ...chat } });

/** Shows a project in the place of this screen, or above the one that the user has gone to meanwhile. */
export function useProjectInPlace(): (id: string) => void {
  const navigation = useNavigation();
  return (id) => (navigation.isFocused() ? router.replace(screenOf(id)) : openProject(id));
}
