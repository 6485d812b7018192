import { Stack, useLocalSearchParams } from "expo-router";
import { act, renderRouter, screen } from "expo-router/testing-library";
import { Text } from "react-native";

import { deviceStore } from "@/utils/stores";

import { useForgetLinks } from "./links";

let mockOpen: (link: { url: string }) => void;
jest.mock("expo-linking", () => ({
  ...jest.requireActual("expo-linking"),
  createURL: (path: string) => `zephal://${path}`,
  addEventListener: (_: "url", open: typeof mockOpen) => {
    mockOpen = open;
    return { remove: () => {} };
  },
}));

const useUser = deviceStore<{ name?: string }>()(() => ({}));

function SignedIn() {
  useForgetLinks();
  return <Stack />;
}
function Layout() {
  const { name } = useUser();
  return name ? <SignedIn key={name} /> : <Text>Log in</Text>;
}
const Chat = () => <Text>Chat {useLocalSearchParams().chatId ?? "new"}</Text>;

test("a link waits for its user to sign in, and goes when that user leaves", async () => {
  renderRouter({ _layout: { default: Layout, unstable_settings: { anchor: "index" } }, index: Chat });
  const enter = (name?: string) => act(async () => useUser.setState({ name }));
  const open = (chatId: string) => act(async () => mockOpen({ url: `zephal:///?chatId=${chatId}` }));
  await open("hills");
  await enter("Ann");
  screen.getByText("Chat hills");
  await open("tides");
  screen.getByText("Chat tides");

  await enter();
  await enter("Ben");
  screen.getByText("Chat new");

  await enter();
  await open("hills");
  await enter("Ann");
  screen.getByText("Chat hills");
});
