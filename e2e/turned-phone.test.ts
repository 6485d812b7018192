import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { answerFinished, ask, button, eventually, promptField, restingPlace, signIn, useApp } from "./support/app.ts";
import { moveKeyboard } from "./support/keyboard.ts";

const app = useApp();

/** As wide as Android's three buttons, which a turned phone has at its left or right. */
const SIDE = 48;
const WINDOW = { width: 740, height: 360 };

/** The buttons and fields that the system's own buttons cover. All are measured at one moment, since the page changes. */
const covered = (page: Page): Promise<string[]> =>
  page.locator("button, [role=button], [role=radio], input, textarea").evaluateAll(
    (controls, [left, right]) =>
      controls.flatMap((control) => {
        const box = control.getBoundingClientRect();
        const isSeen = box.width > 0 && box.height > 0 && control.checkVisibility({ visibilityProperty: true });
        const isBeside = box.left >= left && box.right <= right;
        const isAway = box.right <= 0 || box.left >= innerWidth;
        return !isSeen || isBeside || isAway ? [] : [control.getAttribute("aria-label") ?? control.textContent];
      }),
    [SIDE, WINDOW.width - SIDE] as const,
  );

test("on a small turned phone the header leaves the attachment menu in sight", async () => {
  const page = await app.open();
  await page.setViewportSize({ width: 568, height: 320 });
  await signIn(page);
  await button(page, "Add to chat").click();
  const edgeOfIcon = { x: 33, y: 17 };
  await button(page, "Camera").click({ trial: true, position: edgeOfIcon });
});

test("a turned phone leaves every control in reach", async () => {
  const page = await app.open();
  await page.setViewportSize(WINDOW);
  const device = await page.context().newCDPSession(page);
  const insets = { top: 24, bottom: 0, left: SIDE, right: SIDE };
  await device.send("Emulation.setSafeAreaInsetsOverride" as never, { insets } as never);

  const tagline = await restingPlace(page.getByText("Chat, research and create"));
  const google = await restingPlace(button(page, "Continue with Google"));
  assert.ok(tagline.y + tagline.height <= google.y, "The button covers the text above it");

  await signIn(page);
  for (const [path, shown] of [
    ["/?chatId=breathing", "Send message"],
    ["/settings", "Language preferences"],
    ["/app-language", "Deutsch"],
    ["/projects", "Corner bakery"],
    ["/project/half-marathon", "Project options"],
    ["/vault", "Hills at dusk.png"],
  ] as const) {
    await page.goto(path);
    await page.getByText(shown).or(page.getByLabel(shown)).first().waitFor();
    assert.deepEqual(await covered(page), [], path);
  }
});

test("a phone that is turned and turned back shows the same prompt, and no button to the latest message over it", async () => {
  const page = await app.open();
  await signIn(page);
  for (const prompt of ["plain", "What is the capital of France?"]) {
    await ask(page, prompt);
    await answerFinished(page);
  }
  const prompt = page.getByText("What is the capital of France?").last();
  const place = await restingPlace(prompt);
  const { width, height } = page.viewportSize()!;
  await page.setViewportSize({ width: height, height: width });
  await restingPlace(prompt);
  await page.setViewportSize({ width, height });
  await eventually(async () => assert.deepEqual(await prompt.boundingBox(), place));
  const weights = await page.evaluate(() => [...document.fonts].map(({ weight }) => weight));
  assert.deepEqual([...new Set(weights)], ["100 900"], "The browser thickens fonts that are bold already");

  // The end of the answer stays in view, with empty space below it.
  await page.mouse.move(200, 500);
  await page.mouse.wheel(0, -150);
  await eventually(async () => assert.equal((await prompt.boundingBox())?.y, place.y + 150));
  await page.waitForTimeout(500);
  await button(page, "Scroll to latest message").waitFor({ state: "detached", timeout: 1000 });
});

test("a prompt that is sent on a turned phone stands between the header and the composer above the keyboard", async () => {
  const page = await app.open();
  await page.setViewportSize(WINDOW);
  await signIn(page);
  await moveKeyboard(page, 0, 190);
  for (const prompt of ["plain", "What is the capital of France?"]) {
    await ask(page, prompt);
    await answerFinished(page);
    const { y, height } = await restingPlace(page.getByText(prompt, { exact: true }).last());
    const header = await restingPlace(button(page, "New chat"));
    const composer = await restingPlace(promptField(page));
    assert.ok(y >= header.y + header.height && y + height <= composer.y, prompt);
  }
});
