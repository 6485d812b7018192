import assert from "node:assert/strict";
import { after, afterEach, before, type TestContext } from "node:test";
import { setTimeout as pause } from "node:timers/promises";

import { type Locator, type Page, chromium } from "playwright-core";

import { start } from "../../backend/server.ts";
import { findChromium } from "../../scripts/lib/chromium.mjs";
import { serveWeb } from "../../scripts/lib/serve-web.mjs";

export const DEMO = { email: "demo@zephal.test", password: "zephal-demo" };

/** The ports in the settings of the build. The browser is redirected to those of this test's own server. */
const SERVER_PORT = 8787;
const CRAFT_PORT = 8788;

type Options = {
  path?: string;
  scheme?: "light" | "dark";
  reducedMotion?: "reduce" | "no-preference";
  locale?: string;
};

/** The built app in a real browser, with a stand-in server of its own. */
export async function startApp() {
  const [web, server] = await Promise.all([
    serveWeb(process.env.WEB_BUILD ?? "dist/web"),
    start({ port: 0, craftPort: 0 }),
  ]);
  const { port } = new URL(server.url);
  const craft = new URL(server.craftUrl).port;
  const rules = [
    `MAP localhost:${SERVER_PORT} 127.0.0.1:${port}`,
    `MAP localhost:${CRAFT_PORT} 127.0.0.1:${craft}`,
    "MAP localhost 127.0.0.1",
    // Nothing reaches another computer, not even what the browser sends on its own.
    "MAP * ~NOTFOUND",
  ];
  const browser = await chromium.launch({
    executablePath: findChromium() ?? undefined,
    args: [`--host-resolver-rules=${rules.join()}`],
  });
  return {
    browser,
    address: web.url,
    server: server.url,
    async stop(): Promise<void> {
      await browser.close();
      await Promise.all([web.stop(), server.stop()]);
    },
  };
}

/** The app for the tests of a file. Call it once, at the top. */
export function useApp() {
  let app: Awaited<ReturnType<typeof startApp>>;
  const sendToServer = async (path: string, body?: unknown): Promise<unknown> => {
    const response = await fetch(app.server + path, {
      method: body === undefined ? "GET" : "POST",
      headers: { "content-type": "application/json" },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${path} responded with ${response.status}: ${await response.text()}`);
    return response.json();
  };

  before(async () => {
    app = await startApp();
  });
  afterEach(async (test) => {
    const { name, passed } = test as TestContext & { passed: boolean };
    const contexts = app.browser.contexts();
    const shown = passed ? [] : contexts.flatMap((context) => context.pages());
    // A page that doesn't respond can't be photographed. That must not fail the next test as well.
    await Promise.allSettled(
      shown.map((page, index) =>
        page.screenshot({ path: `e2e/screenshots/${name.replaceAll(/\W+/g, "-")}-${index}.png` }),
      ),
    );
    // A phone that stays on would send requests that the next test counts, or has told the server to refuse.
    await Promise.all(contexts.map((context) => context.close()));
    await sendToServer("/test/reset", {});
  });
  after(() => app?.stop());

  return {
    /** Opens the app on a new phone, on which nothing is stored. */
    async open({
      path = "/",
      scheme = "light",
      reducedMotion = "reduce",
      locale = "en-US",
    }: Options = {}): Promise<Page> {
      const context = await app.browser.newContext({
        baseURL: app.address,
        viewport: { width: 412, height: 915 },
        hasTouch: true,
        isMobile: true,
        colorScheme: scheme,
        reducedMotion,
        locale,
      });
      const page = await context.newPage();
      const { getByText } = page;
      // What is announced to screen readers is on the page a second time, for a few seconds.
      page.getByText = (...text) => getByText.apply(page, text).and(page.locator(":not([role=status] *)"));
      await page.goto(path);
      return page;
    },
    /** Sends a request to the stand-in server, for example to one of its switches for tests. */
    server: sendToServer,
    /** The bodies of all requests that the server has received at an address. */
    async sentBodies<Body>(path: string): Promise<Body[]> {
      const calls = (await sendToServer(`/test/calls?path=${path}`)) as { body: Body }[];
      return calls.map(({ body }) => body);
    },
  };
}

/** Fills in the form of the sign-in sheet. */
export async function logIn(page: Page, { email, password } = DEMO): Promise<void> {
  await button(page, "Log in").click();
  await page.getByLabel("Email", { exact: true }).fill(email);
  await page.getByLabel("Password", { exact: true }).fill(password);
  await button(page, "Continue").click();
}

/** Signs in on a new phone, which shows the welcome first. */
export async function signIn(page: Page, account = DEMO): Promise<void> {
  await logIn(page, account);
  const welcome = button(page, "Let's go");
  await welcome.click();
  await welcome.waitFor({ state: "detached" });
  await promptField(page).waitFor();
}

/** Finds a button by its whole name, or by a pattern. */
export const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

/** Makes a click a long press. */
export const HELD = { delay: 700 };

/** Opens the menu of a button. */
export const hold = (page: Page, name: string | RegExp) => button(page, name).click(HELD);

/** The rows of the open menu. */
export const menuRows = (page: Page) => page.getByRole("dialog").getByRole("button").filter({ hasText: /./ });

/** Presses a button of the menu or dialog that is open. */
export const choose = (page: Page, name: string) =>
  page.getByRole("dialog").getByRole("button", { name, exact: true }).click();

/** Presses a button of the question or notice that is open, and waits until that has faded away. */
export async function confirm(page: Page, name: string): Promise<void> {
  const choice = page.getByRole("alertdialog").getByRole("button", { name, exact: true });
  await choice.click();
  await choice.waitFor({ state: "detached" });
}

/** Waits until no answer is under way. */
export const answerFinished = (page: Page) =>
  button(page, "Stop generating").waitFor({ state: "detached", timeout: 60_000 });

/** Repeats a check until it passes: what was read once may be out of date, since the page still changes. */
export async function eventually<Result>(check: () => Result | Promise<Result>): Promise<Result> {
  for (const end = Date.now() + 30_000; ; await pause(50)) {
    try {
      return await check();
    } catch (failure) {
      if (Date.now() > end) throw failure;
    }
  }
}

/** Waits until a field holds this text. */
export const waitForValue = (field: Locator, text: string) =>
  eventually(async () => assert.equal(await field.inputValue(), text));

/** The place of an element that may still be moving, once it has come to rest. */
export async function restingPlace(element: Locator) {
  let place = await element.boundingBox();
  await eventually(async () => {
    const before = place;
    await pause(250);
    place = await element.boundingBox();
    assert.deepEqual(place, before);
  });
  return place!;
}

/** Keeps the page's requests to an address from the server until the returned function is called. */
export async function holdBack(page: Page, address: string): Promise<() => void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  await page.route(address, (route) => promise.then(() => route.continue()));
  return resolve;
}

export const promptField = (page: Page) => page.getByPlaceholder("Ask anything");

export async function ask(page: Page, prompt: string): Promise<void> {
  await promptField(page).fill(prompt);
  await button(page, "Send message").click();
}

const PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==";

/** A picture to upload. */
export const photo = (name: string) => ({ name, mimeType: "image/png", buffer: Buffer.from(PIXEL, "base64") });

/** Moves one finger over the screen. If `until` is given, the finger stays there and trembles until it resolves. */
export async function drag(page: Page, [x, y]: [number, number], [toX, toY]: [number, number], until?: Promise<void>) {
  const device = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", touchPoints: { x: number; y: number }[]) =>
    device.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", [{ x, y }]);
  for (let step = 1; step <= 10; step++) {
    await touch("touchMove", [{ x: x + ((toX - x) * step) / 10, y: y + ((toY - y) * step) / 10 }]);
    await page.waitForTimeout(16);
  }
  let isHeld = until !== undefined;
  const release = () => void (isHeld = false);
  void until?.then(release, release);
  for (let tremble = 2; isHeld; tremble = -tremble) {
    await touch("touchMove", [{ x: toX + tremble, y: toY + tremble }]);
    await page.waitForTimeout(16);
  }
  await touch("touchEnd", []);
  await until;
}
