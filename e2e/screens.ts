// Pictures of the main screens, taken from the built app (npm run build:web).
//   npm run screens              docs/screens.png, the picture in the README
//   npm run screens -- de 360    every screen in one language and at one width, as e2e/screenshots/de-360-N.png
import { mkdirSync, readFileSync } from "node:fs";

import type { Browser, BrowserContextOptions, Page } from "playwright-core";

import { signIn, startApp } from "./support/app.ts";

type Screen = {
  name: string;
  isInReadme?: boolean;
  height?: number;
  open: (page: Page, label: Label) => Promise<unknown>;
};
/** The label that a control has in the language of the pictures, by its name among the texts. */
type Label = (name: string) => string;

/** The catalogues hold plain hyphens, of which the app shows some as non-breaking ones. */
const button = (page: Page, name: string) =>
  page.getByRole("button", { name: new RegExp(name.replaceAll("-", "[-\u2011]")) }).first();
const openChat = (id: string, text: string) => async (page: Page) => {
  await page.goto(`/?chatId=${id}`);
  await page.getByText(text).first().waitFor();
};
const goTo = (path: string) => (page: Page) => page.goto(path);

const BEFORE_SIGN_IN: Screen[] = [
  { name: "welcome", isInReadme: true, open: goTo("/") },
  { name: "log in", open: (page, label) => button(page, label("logIn")).click() },
  {
    name: "sign up",
    open: async (page, label) => {
      await page.goto("/");
      await button(page, label("signUp")).click();
    },
  },
];

const SCREENS: Screen[] = [
  { name: "new chat", isInReadme: true, open: goTo("/") },
  { name: "attachments", open: (page, label) => button(page, label("addToChat")).click() },
  { name: "chat", isInReadme: true, open: openChat("heat-pump", "heat") },
  {
    name: "drawer",
    isInReadme: true,
    open: async (page, label) => {
      await page.goto("/");
      await button(page, label("openMenu")).click();
    },
  },
  { name: "menu of a chat", open: (page) => button(page, "Three days in Lisbon").click({ button: "right" }) },
  { name: "models", isInReadme: true, open: goTo("/model-picker") },
  { name: "chats", open: goTo("/chats") },
  { name: "settings", height: 1150, open: goTo("/settings") },
  { name: "usage", open: goTo("/usage") },
  { name: "profile", open: goTo("/profile") },
  { name: "delete account", open: goTo("/delete-account") },
  { name: "projects", open: goTo("/projects") },
  { name: "project", open: (page) => button(page, "Corner bakery").click() },
  { name: "knowledge", open: async (page) => page.goto(`${new URL(page.url()).pathname}/knowledge`) },
  { name: "invitations", open: goTo("/project/invitations") },
  { name: "vault", isInReadme: true, open: goTo("/vault") },
];

/** The longest animation, which is that of the splash. */
const MOTION_MS = 1500;

/** Texts that are cut off, or that reach beyond their button. */
function findCutTexts(): string[] {
  const reachesBeyond = (inner: DOMRect, outer: DOMRect) =>
    inner.left < outer.left - 1 || inner.right > outer.right + 1;
  const isCut = (element: HTMLElement) => {
    const isClipped = getComputedStyle(element).overflow !== "visible";
    const control = element.closest("[role=button]");
    return (
      (isClipped && element.scrollWidth > element.clientWidth + 1) ||
      (isClipped && element.scrollHeight > element.clientHeight + 2) ||
      (control !== null && reachesBeyond(element.getBoundingClientRect(), control.getBoundingClientRect()))
    );
  };
  return [...document.querySelectorAll<HTMLElement>("[dir=auto]")]
    .filter((element) => element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) && isCut(element))
    .map((element) => element.innerText);
}

async function photograph(page: Page, screens: Screen[], label: Label): Promise<Buffer[]> {
  const pictures: Buffer[] = [];
  const size = page.viewportSize() ?? { width: 412, height: 915 };
  for (const { name, height = size.height, open } of screens) {
    try {
      await page.setViewportSize({ ...size, height });
      await open(page, label);
      await page.waitForLoadState("networkidle");
      // On a busy machine, the page may still be empty by then.
      await page.getByRole("button").or(page.getByRole("link")).first().waitFor();
    } catch (cause) {
      console.log(`${name}: ${String(cause).split("\n")[0]}`);
    }
    await page.waitForTimeout(MOTION_MS);
    // A page that was opened by its address outlines the focused element, as for users of a keyboard.
    await page.locator(":focus-visible:not(input)").evaluateAll(([focused]) => focused?.blur());
    for (const text of await page.evaluate(findCutTexts)) console.log(`${name}: cut: ${text}`);
    pictures.push(await page.screenshot());
  }
  return pictures;
}

/** Pictures side by side, row by row. */
async function arrange(browser: Browser, rows: Buffer[][], path: string, scale = 1): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 3000, height: 800 } });
  const drawn = rows.map((row) => {
    const images = row.map((image) => `<img src="data:image/png;base64,${image.toString("base64")}">`);
    return `<div>${images.join("")}</div>`;
  });
  await page.setContent(
    `<style>body{margin:0;width:max-content;background:#8883}div{display:flex;align-items:start;gap:12px;padding:6px}img{zoom:${scale}}</style>
    <main style="width:max-content">${drawn.join("")}</main>`,
  );
  await page.locator("main").screenshot({ path });
  await page.close();
}

const [language = "en", width] = process.argv.slice(2);
const texts = readFileSync(`src/i18n/${language}.ts`, "utf8");
const labelOf: Label = (name) => new RegExp(`^ +${name}: "(.*)",$`, "m").exec(texts)?.[1] ?? name;

const app = await startApp();
try {
  const phone: BrowserContextOptions = {
    baseURL: app.address,
    viewport: { width: Number(width ?? 412), height: 915 },
    hasTouch: true,
    isMobile: true,
    reducedMotion: "reduce",
  };
  // Signed in once, in English; the other phones start with what is stored by then.
  const first = await app.browser.newContext({ ...phone, locale: "en-US" });
  const signedIn = await first.newPage();
  await signedIn.goto("/");
  await signIn(signedIn);
  const storageState = await first.storageState({ indexedDB: true });
  const take = async (screens: Screen[], options: BrowserContextOptions) => {
    const context = await app.browser.newContext({ ...phone, ...options, locale: language });
    const pictures = await photograph(await context.newPage(), screens, labelOf);
    await context.close();
    return pictures;
  };
  const all = async (choose: (screen: Screen) => boolean, options: BrowserContextOptions = {}) => [
    ...(await take(BEFORE_SIGN_IN.filter(choose), options)),
    ...(await take(SCREENS.filter(choose), { ...options, storageState })),
  ];

  if (width) {
    mkdirSync("e2e/screenshots", { recursive: true });
    const pictures = await all(() => true);
    for (let index = 0; index < pictures.length; index += 4) {
      const path = `e2e/screenshots/${language}-${width}-${index / 4 + 1}.png`;
      await arrange(app.browser, [pictures.slice(index, index + 4)], path);
      console.log(path);
    }
  } else {
    const rows = [];
    for (const colorScheme of ["light", "dark"] as const) {
      rows.push(await all(({ isInReadme = false }) => isInReadme, { colorScheme, deviceScaleFactor: 2 }));
    }
    mkdirSync("docs", { recursive: true });
    await arrange(app.browser, rows, "docs/screens.png", 0.35);
    console.log("docs/screens.png");
  }
} finally {
  await app.stop();
}
