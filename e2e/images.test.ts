import assert from "node:assert/strict";
import { test } from "node:test";

import { ask, drag, signIn, useApp } from "./support/app.ts";

const app = useApp();

test("an answer's pictures open in the viewer, are swiped through, saved, and dragged away", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "Draw two hills at dusk");
  await page.getByRole("button", { name: "Save to photos" }).nth(1).waitFor();

  const picture = page.getByRole("button", { name: /^Open Hills/ }).first();
  await picture.click();
  const viewer = page.getByRole("dialog", { name: "Image" });
  await viewer.getByText("1 of 2").waitFor();
  // There is nothing before the first, and the browser's own swipe back stays out of it.
  await drag(page, [60, 450], [350, 455]);
  await drag(page, [350, 450], [60, 455]);
  await viewer.getByText("2 of 2").waitFor();

  const [saved] = await Promise.all([page.waitForEvent("download"), page.getByTestId("image-viewer-save").click()]);
  assert.match(saved.suggestedFilename(), /^[\w.-]+\.png$/);

  // A browser without a share sheet copies the address, and says so.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await page.getByTestId("image-viewer-share").click();
  await page.getByRole("alertdialog", { name: "Copied" }).getByRole("button", { name: "OK" }).click();

  await drag(page, [200, 400], [205, 650]);
  await viewer.waitFor({ state: "detached" });

  await picture.click();
  await viewer.waitFor();
  await page.keyboard.press("Escape");
  await viewer.waitFor({ state: "detached" });

  await picture.click();
  await viewer.waitFor();
  await page.goBack();
  await viewer.waitFor({ state: "detached" });
  await picture.waitFor();
});
