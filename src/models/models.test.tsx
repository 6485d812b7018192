import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react-native";
import { StrictMode, type PropsWithChildren } from "react";

import { QO } from "@/api/queries";
import type { UserSettings } from "@/api/records";
import { refusal, serveRequests, success } from "@/api/test-support";
import { deviceLog } from "@/platform/device/device-log";
import { resetAccountStores } from "@/utils/stores";

import { useMagic } from "./magic";
import { VIDEO_MODELS } from "./media-models";
import { useModelSetup } from "./model-setup";
import { useModel } from "./model-store";
import { useModelChoice } from "./picker/model-choice";

const LUNA = { id: "luna", name: "Luna", default: true };
const OPUS = { id: "opus", name: "Opus" };

/** A server that stores settings. With `refuses`, changes fail. */
function startServer(settings: UserSettings) {
  const server = { settings, refuses: false, delay: 0 };
  const wait = () => new Promise((resolve) => setTimeout(resolve, server.delay));
  const { sent } = serveRequests({
    "GET /content/models.json": () => Response.json({ textLLMs: [LUNA, OPUS] }),
    "GET /v2/user/settings": () => wait().then(() => success(server.settings)),
    "POST /v2/user/settings": async ({ body }) => {
      await wait();
      if (server.refuses) return refusal(500);
      server.settings = { ...server.settings, ...(body as UserSettings) };
      return success(server.settings);
    },
  });
  return { server, changes: () => sent.filter(({ method }) => method === "POST").map(({ body }) => body) };
}

const useModels = () => (useModelSetup(), useModelChoice());

/** Uses strict mode, where effects run twice, as they also do when a screen is shown again. */
async function open(client = new QueryClient()) {
  const wrapper = ({ children }: PropsWithChildren) => (
    <StrictMode>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </StrictMode>
  );
  const { result: models, unmount } = renderHook(useModels, { wrapper });
  await settle();
  return { models, client, unmount };
}

const settle = (ms = 50) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, "error").mockImplementation();
});
afterEach(() => {
  resetAccountStores();
  useModel.setState(useModel.getInitialState());
});

test("the next user inherits no media model", () => {
  useModel.getState().toggleMediaModel(VIDEO_MODELS[0]!);
  resetAccountStores();
  expect(useModel.getState().selectedMediaModel).toBeUndefined();
});

test("magic is switched on by default once for each device", async () => {
  const { server, changes } = startServer({ zephalMagic: { isEnabled: false } });
  jest.spyOn(deviceLog, "error").mockImplementation(() => {});
  server.refuses = true;
  const { client, unmount } = await open();
  expect(changes()).toHaveLength(1);
  unmount();

  server.refuses = false;
  const { models } = await open(client);
  void client.invalidateQueries(QO.UserSettings);
  await settle();
  expect(changes()).toEqual(Array(2).fill({ zephalMagic: { isEnabled: true } }));
  expect(models.current.isMagic).toBe(true);

  server.settings = { zephalMagic: { isEnabled: false } };
  void client.invalidateQueries(QO.UserSettings);
  await settle();
  expect(models.current.isMagic).toBe(false);
  expect(changes()).toHaveLength(2);
});

test.each([
  { name: "the account's magic is on", isEnabled: true, wait: 0 },
  { name: "magic would be switched on by default", isEnabled: false, wait: 0 },
  { name: "magic is being switched on by default", isEnabled: false, wait: 3500 },
])("a text model chosen on a slow line stays, although $name", async ({ isEnabled, wait }) => {
  const { server } = startServer({ zephalMagic: { isEnabled } });
  server.delay = 3000;
  const { models } = await open();
  await settle(wait);
  act(() => models.current.chooseText("luna"));
  await settle(60_000);
  expect(models.current).toMatchObject({ isMagic: false, model: "luna" });
  expect(server.settings).toEqual({ zephalMagic: { isEnabled: false }, aiModel: "luna" });
});

test("choosing a text model switches magic off, and magic resets its count of new chats", async () => {
  const { changes } = startServer({ zephalMagic: { isEnabled: true } });
  useMagic.getState().setOffNewChats(2);
  const { models } = await open();
  expect(useMagic.getState().offNewChats).toBe(0);

  act(() => models.current.chooseText("luna"));
  await settle();
  expect(models.current).toMatchObject({ isMagic: false, model: "luna", hasChanged: true });
  expect(changes()).toEqual([{ zephalMagic: { isEnabled: false } }, { aiModel: "luna" }]);

  act(() => models.current.chooseText("luna"));
  await settle();
  expect(changes()).toHaveLength(2);
  act(() => models.current.chooseMagic());
  await settle();
  expect(models.current).toMatchObject({ isMagic: true, hasChanged: false });
});
