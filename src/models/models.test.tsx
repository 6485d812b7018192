import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react-native";
import { StrictMode, type PropsWithChildren } from "react";

import { QO } from "@/api/queries";
import type { UserSettings } from "@/api/records";
import { refusal, serveRequests, success } from "@/api/test-support";
import { resetAccountStores } from "@/utils/stores";
import { deviceLog } from "@/platform/device/device-log";

import { useMagic } from "./magic";
import { useModel } from "./model-store";
import { useModelUpkeep } from "./upkeep";
import { useModelChoice } from "./picker/model-choice";

const LUNA = { id: "luna", name: "Luna", default: true };
const OPUS = { id: "opus", name: "Opus" };

/** A service that keeps settings, and refuses changes as long as it is told to. */
function startService(settings: UserSettings) {
  const service = { settings, refuses: false };
  const { sent } = serveRequests({
    "GET /content/models.json": () => Response.json({ textLLMs: [LUNA, OPUS] }),
    "GET /v2/user/settings": () => success(service.settings),
    "POST /v2/user/settings": ({ body }) => {
      if (service.refuses) return refusal(500);
      service.settings = { ...service.settings, ...(body as UserSettings) };
      return success(service.settings);
    },
  });
  return { service, changes: () => sent.filter(({ method }) => method === "POST").map(({ body }) => body) };
}

const useModels = () => (useModelUpkeep(), useModelChoice());

/** In strict mode effects run twice, as they may whenever their screen comes back. */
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

const settle = () => act(() => jest.advanceTimersByTimeAsync(50));

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, "error").mockImplementation();
});
afterEach(() => {
  resetAccountStores();
  useModel.setState(useModel.getInitialState());
  jest.useRealTimers();
});

test("a device begins with magic, asked for once and never again", async () => {
  const { service, changes } = startService({ zephalMagic: { isEnabled: false } });
  jest.spyOn(deviceLog, "error").mockImplementation(() => {});
  service.refuses = true;
  const { client, unmount } = await open();
  expect(changes()).toHaveLength(1);
  unmount();

  service.refuses = false;
  const { models } = await open(client);
  void client.invalidateQueries(QO.UserSettings);
  await settle();
  expect(changes()).toEqual(Array(2).fill({ zephalMagic: { isEnabled: true } }));
  expect(models.current.isMagic).toBe(true);

  service.settings = { zephalMagic: { isEnabled: false } };
  void client.invalidateQueries(QO.UserSettings);
  await settle();
  expect(models.current.isMagic).toBe(false);
  expect(changes()).toHaveLength(2);
});

test("a text model takes over from magic, and magic forgets the new chats", async () => {
  const { changes } = startService({ zephalMagic: { isEnabled: true } });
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
