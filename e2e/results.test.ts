/*
 * Asks for a product and checks the cards that come with the answer: their text, their place on
 * the screen and the address each opens. addressOf does the last part for the top pick, the last
 * result and the advertisement. It counts the open pages, so it needs a context with just the one
 * page, and closes the popup to leave it that way.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import type { Locator } from "playwright-core";

import { ask, button, drag, restingPlace, signIn, useApp } from "./support/app.ts";

const app = useApp();

/** The address that a link opens. A double tap must open it only once. */
async function addressOf(link: Locator): Promise<string> {
  // The wait starts before the double tap, or a popup that opens at once could be missed.
  const [opened] = await Promise.all([link.page().waitForEvent("popup"), link.dblclick()]);
  await opened.waitForURL(/example/);
  // The page and one popup make 2; a second popup would make it 3.
  assert.equal(link.page().context().pages().length, 2);
  await opened.close();
  return opened.url();
}

test("results stand side by side with their top pick, and an advertisement below the answer", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  // The shop's pages are answered here, so the popups load without the network.
  await page.context().route(/example\.com/, (route) => route.fulfill({ body: "A shop" }));
  await page.context().route(/daymaker\.png/, (route) => route.abort());
  await signIn(page);
  await ask(page, "I need a backpack");

  const topPick = page.locator("[aria-current=true]", { hasText: "Ridge 30 Backpack" });
  await topPick.filter({ hasText: "€89.00€119.00-25%" }).waitFor();
  const { y } = await restingPlace(topPick);
  await drag(page, [60, y + 50], [350, y + 55]);
  assert.equal(await addressOf(topPick), "https://shop.example.com/ridge-30");

  const last = page.getByRole("link", { name: /Old Town Rucksack/ });
  await button(page, "Next results").click();
  await button(page, "Next results").waitFor({ state: "detached" });
  const { x, width } = await restingPlace(last);
  // The right edge may be at 397 at most: x 150 with width 247 just passes, width 248 fails.
  assert.ok(x + width <= 412 - 15);
  assert.equal(await addressOf(last), "https://shop.example.com/old-town");

  const sponsored = page.getByRole("link", { name: /Sponsored/ });
  assert.equal(await addressOf(sponsored), "https://trail.example.com/weekend");
});
