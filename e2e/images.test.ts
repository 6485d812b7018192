import assert from "node:assert/strict";
import { test } from "node:test";

import { ask, button, drag, eventually, signIn, useApp } from "./support/app.ts";

const app = useApp();

test("an answer's pictures open in the viewer, are swiped through, saved, and dragged away", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "Draw two hills at dusk");
  await button(page, "Save to photos").nth(1).waitFor();

  const picture = button(page, /^Open Hills/).first();
  await picture.click();
  const viewer = page.getByRole("dialog", { name: "Image" });
  await viewer.getByText("1 of 2").waitFor();
  // A swipe back at the first picture does nothing. Above all, the browser must not go back a page.
  await drag(page, [60, 450], [350, 455]);
  // The counter turns with the picture, not once that has come to rest.
  await drag(page, [350, 450], [60, 455], viewer.getByText("2 of 2").waitFor({ timeout: 10_000 }));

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

test("what an answer's text names elsewhere is asked for only once it is tapped", async () => {
  const page = await app.open();
  const asked: string[] = [];
  await page.route(/evil\.test/, (route) => {
    asked.push(new URL(route.request().url()).search);
    return route.fulfill({ status: 404 });
  });
  await signIn(page);
  const address = "http://localhost:8787@evil.test/a.png";
  const text = [
    `![a](${address}?picture) and ![b](HTTP:\\\\evil.test\\?slashes)`,
    `<img src="${address}?tag">`,
    `<video src="//evil.test/?no-scheme"></video><video src="${address}?video"></video>`,
    `| a |\n|---|\n| ![a](${address}?cell) |`,
    `[![a](${address}?link)](https://example.org) leads there`,
    `![a](http://localhost:8787/content/pictures/dawn.png)`,
  ].join("\n\n");
  const own = page.waitForResponse("**/content/pictures/dawn.png");
  await ask(page, `Echo: ${text}`);
  await own;
  const tiles = button(page, "Open evil.test");
  await tiles.first().waitFor();
  assert.deepEqual(asked, []);
  await tiles.last().click();
  // A picture within a line of text, in a link.
  await page.getByRole("link", { name: "evil.test" }).getByText("evil.test").last().click();
  await eventually(() => assert.deepEqual(asked.sort(), ["?link", "?video"]));
  assert.equal(page.context().pages().length, 1, "the link around it stays closed");
});

test("a picture that failed without a connection loads once it is back", async () => {
  const page = await app.open();
  const pictures = /\/content\/pictures\//;
  let lost = 0;
  page.on("requestfailed", (request) => (lost += Number(pictures.test(request.url()))));
  await page.route(pictures, (route) => route.abort());
  await signIn(page);
  await ask(page, "Draw two hills at dusk");
  await eventually(() => assert.ok(lost >= 2));
  await page.context().setOffline(true);
  await page.unroute(pictures);
  await page.context().setOffline(false);
  await button(page, "Save to photos").nth(1).waitFor();
});
