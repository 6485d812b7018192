import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { button, DEMO, eventually, holdBack, logIn, signIn, useApp, waitForValue } from "./support/app.ts";

const app = useApp();

const BEN = { email: "ben@zephal.test", password: DEMO.password };

const openSettings = (page: Page) => button(page, /^Account settings/).click();
const backgroundOf = (page: Page) => page.evaluate(() => getComputedStyle(document.documentElement).backgroundColor);

test("the dark appearance is kept, and a new name shows everywhere", async () => {
  const page = await app.open();
  await signIn(page, BEN);
  await openSettings(page);
  await button(page, "Appearance, System").click();
  await page.getByRole("radio", { name: "Dark" }).press("Space");
  await button(page, "Appearance, Dark").waitFor();
  await page.reload();
  await button(page, "Appearance, Dark").waitFor();
  await eventually(async () => assert.equal(await backgroundOf(page), "rgb(10, 10, 10)"));

  // He changes the name on another device, too.
  const signInCall = (name: string, body: object) =>
    app.server(`/identitytoolkit.googleapis.com/v1/accounts:${name}`, body);
  const { idToken } = (await signInCall("signInWithPassword", BEN)) as { idToken: string };
  await signInCall("update", { idToken, displayName: "Benny Okafor" });
  await page.getByText(BEN.email).click();
  await waitForValue(page.getByLabel("Name", { exact: true }), "Benny Okafor");
  await page.getByLabel("Name", { exact: true }).fill("Benedict Okafor ");
  await button(page, "Save").click();
  await button(page, "Save").waitFor({ state: "detached" });
  await page.goBack();
  await page.getByText("Benedict Okafor").filter({ visible: true }).waitFor();
  await button(page, "Close").click();
  await button(page, "Account settings, signed in as Benedict Okafor").waitFor();
});

test("answers come in the chosen language, until the server refuses the next", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await openSettings(page);
  await page.getByText("Language preferences").click();
  const row = button(page, /^Response language/);
  await row.filter({ hasText: "Auto" }).click();
  const saved = page.waitForResponse(
    (response) => response.url().endsWith("/v2/user/settings") && response.request().method() === "POST",
  );
  await page.getByRole("radio", { name: /^Spanish/ }).click();
  await row.filter({ hasText: "Spanish" }).waitFor();
  await saved;

  await app.server("/test/next", { path: "/v2/user/settings", method: "POST", status: 500 });
  const save = await holdBack(page, "**/v2/user/settings");
  await row.click();
  await page.getByRole("radio", { name: /^Czech/ }).click();
  await row.filter({ hasText: "Czech" }).waitFor();
  save();
  await row.filter({ hasText: "Spanish" }).waitFor();
});

test("the interface speaks the phone's language, until the user chooses another", async () => {
  const german = await app.open({ locale: "de-AT" });
  await button(german, "Anmelden").waitFor();

  const page = await app.open();
  await signIn(page);
  await page.goto("/app-language");
  await page.getByRole("radio", { name: "suomi" }).click();
  await page.goto("/settings");
  await page.getByRole("heading", { name: "Asetukset" }).waitFor();
  await button(page, "Ulkoasu, Järjestelmä").waitFor();
  await page.locator("html[lang=fi]").waitFor();
  await page.getByText(/^[\d.]+ \(\d+\)$/).waitFor();
});

test("on a narrow phone, the value beside a long word doesn't break it", async () => {
  const page = await app.open();
  await signIn(page);
  await page.setViewportSize({ width: 320, height: 640 });
  await page.goto("/app-language");
  await page.getByRole("radio", { name: "Deutsch" }).click();
  await page.goto("/settings");
  const value = page.getByText("Systemstandard");
  await value.waitFor();
  const [word, below] = await Promise.all([page.getByText("Erscheinungsbild").boundingBox(), value.boundingBox()]);
  assert.ok(word!.height < 30 && below!.y >= word!.y + word!.height);
});

test("a user deletes the account, and it is gone", async () => {
  const page = await app.open();
  const account = { email: "mira@zephal.test", password: "zephal-demo" };
  await signIn(page, account);
  await openSettings(page);
  await page.getByText(account.email).click();
  await page.getByText("Delete account").click();
  await page.getByRole("radio", { name: "There are bugs" }).click();
  await button(page, "Continue").click();
  await page.getByLabel("Tell us more").fill("It ate my homework");
  await button(page, "Proceed").click();
  await page.getByLabel("Type “DELETE” to proceed").fill("DELETE");
  await app.server("/test/next", { path: "/v1/user/account", method: "DELETE", status: 500 });
  const remove = page.getByRole("dialog").getByRole("button", { name: "Delete account" });
  await remove.click();
  await page.getByRole("alertdialog", { name: "Couldn't delete your account" }).getByText("OK").click();
  await remove.click();
  await page.getByRole("alertdialog", { name: "Account deleted successfully" }).getByText("OK").click();

  await logIn(page, account);
  await page.getByText(/The user account was not found|The provided credential is invalid/).waitFor();
});
