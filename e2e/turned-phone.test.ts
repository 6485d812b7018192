import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { button, signIn, useApp } from "./support/app.ts";

const app = useApp();

/** As wide as Android's three buttons, which a turned phone has at its left or right. */
const SIDE = 48;
const WINDOW = { width: 740, height: 360 };

/** The buttons and fields that the system's own buttons cover. */
async function covered(page: Page): Promise<string[]> {
  const found: string[] = [];
  for (const control of await page.locator("button, [role=button], [role=radio], input, textarea").all()) {
    const box = await control.boundingBox();
    if (!box || box.width === 0 || !(await control.isVisible())) continue;
    const isBeside = box.x >= SIDE && box.x + box.width <= WINDOW.width - SIDE;
    const isAway = box.x + box.width <= 0 || box.x >= WINDOW.width;
    if (!isBeside && !isAway) found.push((await control.getAttribute("aria-label")) ?? (await control.innerText()));
  }
  return found;
}

test("a turned phone leaves every control in reach", async () => {
  const page = await app.open();
  await page.setViewportSize(WINDOW);
  const device = await page.context().newCDPSession(page);
  const insets = { top: 24, bottom: 0, left: SIDE, right: SIDE };
  await device.send("Emulation.setSafeAreaInsetsOverride" as never, { insets } as never);

  const google = button(page, "Continue with Google");
  await google.waitFor();
  const tagline = (await page.getByText("Chat, research and create").boundingBox())!;
  assert.ok(tagline.y + tagline.height <= (await google.boundingBox())!.y, "The button covers the text above it");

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
