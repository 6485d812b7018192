import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import {
  button,
  choose,
  confirm,
  eventually,
  HELD,
  holdBack,
  photo,
  restingPlace,
  signIn,
  useApp,
} from "./support/app.ts";

const app = useApp();

const harbour = photo("harbour.png");
const report = { name: "report.txt", mimeType: "text/plain", buffer: Buffer.from("Tides around Föhr", "latin1") };

const file = (page: Page, name: string) => page.getByText(name, { exact: true }).filter({ visible: true });
const failUpload = (status: number) => app.server("/test/next", { path: "/files/uploads/*/*", method: "PUT", status });
const UPLOADS = "**/files/uploads/**";
const hold = (page: Page, name: string) => file(page, name).click(HELD);

async function add(page: Page, kind: "Photo" | "File", picked: typeof harbour): Promise<void> {
  await button(page, /Photo, File$/).click();
  const chooser = page.waitForEvent("filechooser");
  await choose(page, kind);
  await (await chooser).setFiles(picked);
}

test("the vault takes files, keeps a failed upload until the user comes back, and opens and deletes files", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await button(page, "Open menu").click();
  await button(page, "Vault").click();
  await page.getByText(/ of .* used$/).waitFor();

  await failUpload(403);
  await add(page, "File", report);
  await button(page, "Remove report.txt").click();
  await file(page, "report.txt").waitFor({ state: "detached" });

  await failUpload(500);
  const uploadHarbour = await holdBack(page, UPLOADS);
  await add(page, "Photo", harbour);
  await page.getByText(/^Uploading \d+%$/).waitFor();
  // The upload goes on while another page is open, and its failure shows when the vault is opened again.
  await button(page, "Back").click();
  uploadHarbour();
  await button(page, "Open menu").click();
  await button(page, "Vault").click();
  // The next try succeeds, and only its response is lost.
  await app.server("/test/next", { path: "/v2/user/upload", isResponseLost: true });
  await page.getByText("Couldn't process · Tap to retry").click();
  await page.getByText("PNG · 70 B").waitFor();

  // An open file stays in view when another one comes before it.
  const uploadReport = await holdBack(page, UPLOADS);
  await add(page, "File", report);
  await file(page, "harbour.png").click();
  const picture = page.getByRole("img", { name: "harbour.png" });
  assert.equal((await restingPlace(picture)).x, 0);
  const list = page.waitForResponse(/vault\/list/);
  uploadReport();
  await list;
  await page.waitForTimeout(500);
  assert.equal((await restingPlace(picture)).x, 0);
  assert.equal(await page.getByText("Tides around Föhr").count(), 0, "a file beside the one in view loads nothing");
  await page.goBack();
  await page.getByText("TXT · 17 B").waitFor();

  await file(page, "report.txt").click();
  await page.getByRole("heading", { name: "report.txt" }).waitFor();
  await page.getByText("Tides around Föhr").waitFor();
  await page.goBack();

  await hold(page, "report.txt");
  await file(page, "harbour.png").click();
  await page.getByText("2 selected").waitFor();
  await button(page, "Delete").click();
  const dialog = page.getByRole("alertdialog");
  await dialog.getByText("These 2 items will be deleted from Zephal's servers.").waitFor();
  await dialog.getByRole("button", { name: "Delete" }).click();
  await file(page, "harbour.png").waitFor({ state: "detached" });
  await file(page, "Hills at dusk.png").waitFor();
  await button(page, /Photo, File$/).waitFor();
});

test("a project's knowledge is narrowed, and of two files the one that can't be removed stays", async () => {
  const page = await app.open();
  await signIn(page);
  await page.goto("/project/bakery/knowledge");
  // As if the user had just lost the right to add files.
  await app.server("/test/next", { path: "/v2/user/upload", status: 403, type: "FORBIDDEN" });
  await add(page, "Photo", harbour);
  await page.getByText("Zephal turned that down. Try again in a moment.").click();
  await page.getByText("PNG · 70 B").waitFor();
  await add(page, "File", report);
  await page.getByText("TXT · 17 B").waitFor();

  await button(page, "Images").click();
  await file(page, "report.txt").waitFor({ state: "detached" });
  await button(page, "All").click();

  await hold(page, "harbour.png");
  await file(page, "report.txt").click();
  await app.server("/test/next", { path: "/v2/user/attachments/delete/single", method: "DELETE", status: 500 });
  await button(page, "Delete").click();
  await confirm(page, "Delete");
  await page.getByText("Couldn't remove these files").waitFor();
  await button(page, "OK").click();
  await page.getByText("1 selected").waitFor();
  const left = page.getByText(/^(harbour\.png|report\.txt)$/);
  await eventually(async () => assert.equal(await left.count(), 1));
});
