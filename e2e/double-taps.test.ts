import assert from "node:assert/strict";
import { test } from "node:test";
import { setTimeout } from "node:timers/promises";

import type { Locator, Page } from "playwright-core";

import { button, eventually, hold, photo, promptField, restingPlace, signIn, useApp } from "./support/app.ts";
import { installRecogniser, say } from "./support/voice.ts";

const app = useApp();

type Find = (page: Page) => Locator;
type Pair = {
  /** Brings up the button to tap. */
  before?: (page: Page) => Promise<unknown>;
  /** The button that is tapped twice. */
  tapped: string | RegExp;
  /** What must be on the screen afterwards, and what must not. */
  shown: Find;
  hidden?: Find;
};

/** Longer than any animation, and than new content ignores taps. */
const SETTLED_MS = 700;

const escape = (page: Page) => page.keyboard.press("Escape");
const is = (name: string | RegExp) => (page: Page) => button(page, name);
const field = (name: string) => (page: Page) => page.getByRole("textbox", { name, exact: true });
const question: Find = (page) => page.getByRole("alertdialog");

const holdChat = (page: Page) => hold(page, "Why the sky is blue");
const openDrawer = (page: Page) => button(page, "Open menu").click();
const openChatMenu = (page: Page) => button(page, "Chat options").click();
/** Closes what is open, then takes the step. */
const afterClosing = (step: (page: Page) => Promise<unknown>) => async (page: Page) => {
  await escape(page);
  await step(page);
};

async function stagePhotos(page: Page) {
  await button(page, "Add to chat").click();
  const chooser = page.waitForEvent("filechooser");
  await button(page, "Photos").click();
  await (await chooser).setFiles(["one.png", "two.png", "three.png"].map(photo));
}

async function dictate(page: Page) {
  await button(page, "Dictate message").click();
  await say(page, "Water the plants", true);
}

const write = (text: string) => (page: Page) => promptField(page).fill(text);

/** Tried in this order, each on the screen that the one before has left. */
const PAIRS: Pair[] = [
  { tapped: "Add to chat", shown: is("Photos") },
  { tapped: /^Select model/, shown: (page) => page.getByRole("searchbox") },
  { before: escape, tapped: "Open menu", shown: is("Close drawer") },
  { before: holdChat, tapped: "Rename", shown: field("Rename chat") },
  { before: afterClosing(holdChat), tapped: "Delete", shown: question },
  { before: afterClosing(holdChat), tapped: "Move to folder", shown: is("New folder…") },
  { before: escape, tapped: "Why the sky is blue", shown: promptField, hidden: is("Close drawer") },
  { before: openChatMenu, tapped: "Save as project", shown: field("Project name") },
  { before: afterClosing(openChatMenu), tapped: /^Usage/, shown: (page) => page.getByText("Daily") },
  { before: afterClosing(openDrawer), tapped: /^Account settings/, shown: is("Appearance, System") },
  { tapped: "Appearance, System", shown: (page) => page.getByRole("radio", { name: "Dark" }) },
  { before: escape, tapped: "Log out", shown: question },
  { before: escape, tapped: "Close", shown: promptField, hidden: is("Close drawer") },
  { before: write("slow"), tapped: "Send message", shown: is("Stop generating") },
  { before: write("Half a"), tapped: "Stop generating", shown: is("Send message") },
  { before: stagePhotos, tapped: "Remove one.png", shown: is("Remove two.png") },
  { before: dictate, tapped: "Stop dictation", shown: is("Send message") },
];

/** Says itself when each touch was, so that `gap` is exact on a busy machine too. */
async function tapTwice(page: Page, target: Locator, gap: number): Promise<void> {
  const { x, y, width, height } = await restingPlace(target);
  const finger = await page.context().newCDPSession(page);
  const firstAt = Date.now();
  const tap = (after: number) => {
    const timestamp = (firstAt + after) / 1000;
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    return [
      finger.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints, timestamp }),
      finger.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [], timestamp }),
    ];
  };
  const first = tap(0);
  await setTimeout(gap);
  await Promise.all([...first, ...tap(gap)]);
}

async function openPhone(): Promise<Page> {
  const page = await app.open({ reducedMotion: "no-preference" });
  await page.context().grantPermissions(["microphone"]);
  await page.evaluate(installRecogniser);
  await signIn(page);
  return page;
}

async function walk(page: Page, gap: number): Promise<void> {
  for (const { before, tapped, shown, hidden } of PAIRS) {
    await before?.(page);
    const target = button(page, tapped).last();
    await target.scrollIntoViewIfNeeded();
    await page.waitForTimeout(SETTLED_MS);
    await tapTwice(page, target, gap);
    const check = async () => {
      const isAlone = hidden === undefined || (await hidden(page).count()) === 0;
      assert.ok(isAlone && (await shown(page).first().isVisible()), `${tapped}, tapped again after ${gap} ms`);
    };
    await eventually(check);
    await page.waitForTimeout(SETTLED_MS);
    await check();
  }
}

test("the second tap of a double tap does nothing", async () => {
  const phones = [await openPhone(), await openPhone(), await openPhone()] as const;
  await Promise.all([walk(phones[0], 60), walk(phones[1], 150), walk(phones[2], 300)]);
});

test("quick taps that are meant still work, as do presses without a finger", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await page.waitForTimeout(SETTLED_MS);
  await button(page, "Add to chat").tap();
  await button(page, "Photos").waitFor();
  await page.waitForTimeout(500);
  await page.touchscreen.tap(200, 200);
  await button(page, "Photos").waitFor({ state: "detached" });
  await page.waitForTimeout(SETTLED_MS);
  await promptField(page).fill("Tell me about tides");
  await button(page, "Send message").tap();
  await button(page, "Stop generating").waitFor();

  const press = (name: string) => button(page, name).evaluate((element: HTMLElement) => element.click());
  await press("Open menu");
  await press("Search chats");
  await page.getByRole("searchbox").waitFor();
});

test("a long press that a busy page handles at its end opens the menu", async () => {
  const page = await app.open();
  await signIn(page);
  await openDrawer(page);
  const { x, y } = await restingPlace(button(page, "Why the sky is blue"));
  await page.waitForTimeout(SETTLED_MS);
  const mouse = await page.context().newCDPSession(page);
  const send = (type: "mousePressed" | "mouseReleased", agoMs: number) =>
    mouse.send("Input.dispatchMouseEvent", {
      type,
      x: x + 30,
      y: y + 10,
      button: "left",
      clickCount: 1,
      timestamp: (Date.now() - agoMs) / 1000,
    });
  await Promise.all([send("mousePressed", 600), send("mouseReleased", 0)]);
  await button(page, "Rename").waitFor();
});
