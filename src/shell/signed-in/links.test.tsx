/*
 * Checks how links to the app are parsed, kept until the sign-in and opened over whatever is on
 * the screen. A small router with a fake user store stands in for the app, and setting or clearing
 * the user's name mounts or unmounts the screens that call useLinks. The mocked expo-linking hands
 * its listener to the test, which can then deliver links while the app runs. The long test is one
 * sequence, in which each step starts from the screens left by the one before.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { act, renderRouter, screen } from "expo-router/testing-library";
import { Text } from "react-native";

import { useDrawer } from "@/design/panels/drawer-state";
import { ModalLayer } from "@/platform/interaction/modal-layer";
import { deviceStore, resetAccountStores } from "@/utils/stores";

import { pathOf, handleLink, useLinks } from "./links";

let mockOpen: (link: { url: string }) => void;
jest.mock("expo-linking", () => ({
  ...jest.requireActual("expo-linking"),
  createURL: (path: string) => `zephal://${path}`,
  // Keeps the latest listener, so calling `mockOpen` acts like a link that arrives while the app
  // is running.
  addEventListener: (_: "url", open: typeof mockOpen) => {
    mockOpen = open;
    return { remove: () => {} };
  },
}));

const useUser = deviceStore<{ name?: string; isDialogOpen?: boolean }>()(() => ({}));

function SignedIn() {
  useLinks();
  const isDialogOpen = useUser((user) => user.isDialogOpen);
  const close = () => useUser.setState({ isDialogOpen: false });
  return (
    <>
      <Stack>
        <Stack.Screen name="index" />
        <Stack.Screen name="usage" options={{ presentation: "formSheet" }} />
      </Stack>
      {isDialogOpen && (
        <ModalLayer onClose={close}>
          <Text>A dialog</Text>
        </ModalLayer>
      )}
    </>
  );
}
function Layout() {
  const { name } = useUser();
  // Without a name the stack isn't mounted, so signing out runs the cleanup of useLinks.
  return name ? <SignedIn key={name} /> : <Text>Log in</Text>;
}
const Chat = () => <Text>Chat {useLocalSearchParams().chatId ?? "new"}</Text>;

test.each([
  ["zephal://vault", "/vault"],
  ["zephal:///vault", "/vault"],
  ["zephal://project/1/chat?chatId=2", "/project/1/chat?chatId=2"],
  ["zephal:///?chatId=2", "/?chatId=2"],
  ["zephal://?chatId=2", "/?chatId=2"],
  ["zephal://", "/"],
])("%s leads to %s", (link, address) => expect(pathOf(link)).toBe(address));

test("a link longer than any of the app's opens the home screen when it starts the app", () => {
  const open = (query: string) => handleLink({ path: `zephal://vault?${query}`, initial: true });
  // The repeated query has 40,000 characters, far above the limit of 2000, so it gives "/". The
  // short link comes back unchanged.
  expect([open("a=b"), open("a=b&".repeat(10_000))]).toEqual(["zephal://vault?a=b", "/"]);
});

test("a link waits for the sign-in, closes open layers, and isn't opened again for the next user", async () => {
  const router = renderRouter({
    _layout: { default: Layout, unstable_settings: { anchor: "index" } },
    "+native-intent": { redirectSystemPath: handleLink } as never,
    index: Chat,
    vault: () => <Text>Vault</Text>,
    usage: () => <Text>Usage</Text>,
  });
  const open = (url: string) => act(async () => mockOpen({ url }));
  const signIn = (name: string) => act(async () => useUser.setState({ name }));
  const signOut = () =>
    act(async () => {
      resetAccountStores();
      useUser.setState({ name: undefined });
    });
  const screens = () => router.getRouterState()?.routes[0]?.state?.routes.map(({ name }) => name);

  // Nobody is signed in, so the link has to wait. The sign-in then opens it on top of the home
  // screen.
  await open("zephal://vault");
  await signIn("Ann");
  expect(screens()).toEqual(["index", "vault"]);
  // An address of the home screen goes back to the existing one, which removes the vault from the
  // stack.
  await open("zephal:///?chatId=hills");
  screen.getByText("Chat hills");
  expect(screens()).toEqual(["index"]);

  // The usage screen is a form sheet, so the next link has to replace it rather than open above
  // it.
  await open("zephal://usage");
  await act(async () => {
    useUser.setState({ isDialogOpen: true });
    useDrawer.getState().openDrawer();
  });
  await open("zephal://vault");
  expect(screens()).toEqual(["index", "vault"]);
  expect(useUser.getState().isDialogOpen).toBe(false);
  expect(useDrawer.getState().isOpen).toBe(false);

  // This link arrives between two sign-outs. The second must discard it, or Ben would land in the
  // vault.
  await signOut();
  await open("zephal://vault");
  await signOut();
  await signIn("Ben");
  expect(screens()).toEqual(["index"]);
  screen.getByText("Chat new");
});
