import { after, afterEach, before, type TestContext } from "node:test";

import { type BrowserContext, type Page, chromium } from "playwright-core";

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
  const browser = await chromium.launch({
    executablePath: findChromium() ?? undefined,
    args: [
      `--host-resolver-rules=MAP localhost:${SERVER_PORT} 127.0.0.1:${port},MAP localhost:${CRAFT_PORT} 127.0.0.1:${craft}`,
    ],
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
  const contexts: BrowserContext[] = [];

  before(async () => {
    app = await startApp();
  });
  afterEach(async (test) => {
    const { name, passed } = test as TestContext & { passed: boolean };
    const shown = passed ? [] : contexts.flatMap((context) => context.pages());
    for (const [index, page] of shown.entries()) {
      await page.screenshot({ path: `e2e/screenshots/${name.replaceAll(/\W+/g, "-")}-${index}.png` });
    }
  });
  after(async () => {
    await Promise.all(contexts.map((context) => context.close()));
    await app?.stop();
  });

  return {
    /** Opens the app on a new phone, on which nothing is stored. */
    async open({ path = "/", scheme = "light", reducedMotion = "reduce", locale }: Options = {}): Promise<Page> {
      const context = await app.browser.newContext({
        baseURL: app.address,
        viewport: { width: 412, height: 915 },
        hasTouch: true,
        isMobile: true,
        colorScheme: scheme,
        reducedMotion,
        locale,
      });
      contexts.push(context);
      const page = await context.newPage();
      page.setDefaultTimeout(15_000);
      await page.goto(path);
      return page;
    },
    /** Sends a request to the stand-in server, for example to one of its switches for tests. */
    async server(path: string, body?: unknown): Promise<unknown> {
      const response = await fetch(app.server + path, {
        method: body === undefined ? "GET" : "POST",
        headers: { "content-type": "application/json" },
        body: body === undefined ? undefined : JSON.stringify(body),
      });
      if (!response.ok) throw new Error(`${path} responded with ${response.status}`);
      return response.json();
    },

    /** The bodies of all requests that the server has received at an address. */
    async sentBodies<Body>(path: string): Promise<Body[]> {
      const calls = (await this.server(`/test/calls?path=${path}`)) as { body: Body }[];
      return calls.map(({ body }) => body);
    },
  };
}

export async function signIn(page: Page, { email, password } = DEMO): Promise<void> {
  await page.getByRole("button", { name: "Log in", exact: true }).first().click();
  await page.getByLabel("Email", { exact: true }).fill(email);
  await page.getByLabel("Password", { exact: true }).fill(password);
  await page.getByRole("button", { name: "Continue", exact: true }).click();
  // The welcome, which a new phone shows once.
  const welcome = page.getByRole("button", { name: "Let's go" });
  await welcome.click();
  await welcome.waitFor({ state: "detached" });
  await promptField(page).waitFor();
}

/** Finds a button by its whole name, or by a pattern. */
export const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

/** Presses a button for so long that its menu opens. */
export const hold = (page: Page, name: string | RegExp) => button(page, name).click({ delay: 700 });

/** The rows of the open menu. */
export const menuRows = (page: Page) => page.getByRole("dialog").getByRole("button").filter({ hasText: /./ });

/** Presses a button of the menu or dialog that is open. */
export const choose = (page: Page, name: string) =>
  page.getByRole("dialog").getByRole("button", { name, exact: true }).click();

/** Waits until no answer is under way. */
export const answerFinished = (page: Page) =>
  button(page, "Stop generating").waitFor({ state: "detached", timeout: 60_000 });

export const promptField = (page: Page) => page.getByPlaceholder("Ask anything");

export async function ask(page: Page, prompt: string): Promise<void> {
  await promptField(page).fill(prompt);
  await button(page, "Send message").click();
}

const PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==";

/** A picture to upload. */
export const photo = (name: string) => ({ name, mimeType: "image/png", buffer: Buffer.from(PIXEL, "base64") });

/** Moves one finger over the screen. */
export async function drag(page: Page, [x, y]: [number, number], [toX, toY]: [number, number]) {
  const device = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", touchPoints: { x: number; y: number }[]) =>
    device.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", [{ x, y }]);
  for (let step = 1; step <= 10; step++) {
    await touch("touchMove", [{ x: x + ((toX - x) * step) / 10, y: y + ((toY - y) * step) / 10 }]);
    await page.waitForTimeout(16);
  }
  await touch("touchEnd", []);
}
