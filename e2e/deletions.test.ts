import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import {
  answerFinished,
  ask,
  button,
  choose,
  confirm,
  eventually,
  hold,
  menuRows,
  promptField,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";

const app = useApp();

/** Two phones of the same user. */
async function openPhones(): Promise<[Page, Page]> {
  const phones: [Page, Page] = [await app.open({ reducedMotion: "no-preference" }), await app.open()];
  await Promise.all(phones.map((page) => signIn(page)));
  return phones;
}

async function openFolders(page: Page): Promise<void> {
  await button(page, "Open menu").click();
  await button(page, "Folders").click();
}

async function remove(page: Page, name: string | RegExp): Promise<void> {
  await hold(page, name);
  await choose(page, "Delete");
  await confirm(page, "Delete");
}

async function move(page: Page, chat: string, to: string): Promise<void> {
  await hold(page, chat);
  await choose(page, "Move to folder");
  await choose(page, to);
}

/** The deletions of single chats that the server has received. */
const deletions = async () =>
  (await app.server("/test/calls?path=/v1/user/history/*&method=DELETE")) as { path: string }[];

test("a folder is deleted with the chats that the user has seen in it, and with no others", async () => {
  const [phone, other] = await openPhones();
  await phone.goto("/?chatId=landlord");
  await promptField(phone).fill("Half a sentence");
  await openFolders(phone);
  await button(phone, /^Home/).waitFor();

  await openFolders(other);
  await button(other, /^Home/).click();
  await move(other, "A reply to the landlord", "For fun");
  await button(other, /^Home 2/).waitFor();
  await other.goto("/?chatId=budget");
  await button(other, "Chat options").click();
  await menuRows(other).filter({ hasText: "Save as project" }).click();
  await button(other, "Create").click();
  await other.getByRole("heading", { name: /A budget for the new flat/ }).waitFor();

  await app.server("/test/next", { path: "/v1/user/history", delay: 3000 });
  await remove(phone, /^Home/);
  await button(phone, /^Home/).waitFor({ state: "detached" });
  await button(phone, "Back").click();
  await button(phone, "Open menu").click();
  await button(phone, "Running in the morning").waitFor();
  assert.equal(await button(phone, "A heat pump in an old house").count(), 0);
  await phone.goto("/?chatId=landlord");
  await waitForValue(promptField(phone), "Half a sentence");
  await phone.goto("/?chatId=budget");
  await phone.getByText("Help me set up a monthly budget").first().waitFor();

  // The other phone still shows the folder that is gone, and another chat is put into the one that is left.
  await openFolders(phone);
  await other.goto("/");
  await button(other, "Open menu").click();
  await move(other, "Why the sky is blue", "For fun");
  await button(other, "Why the sky is blue").waitFor({ state: "detached" });
  await remove(phone, /^For fun/);
  await phone.getByText("It holds more chats now. Take a look at them first.").waitFor();
  await confirm(phone, "OK");
  await button(phone, "Why the sky is blue").waitFor();
  await remove(phone, /^For fun/);
  await button(phone, /^For fun/).waitFor({ state: "detached" });
  assert.deepEqual(await deletions(), []);
});

test("a deleted chat that is continued on another phone is alive", async () => {
  const [phone, other] = await openPhones();
  await other.goto("/?chatId=sky");
  await other.getByText("Why is the sky blue and the sunset red?").waitFor();
  await button(phone, "Open menu").click();
  await remove(phone, "Why the sky is blue");
  await eventually(async () => assert.equal((await deletions()).length, 1));

  await ask(other, "Echo: sunrise");
  await answerFinished(other);
  await phone.goto("/");
  await button(phone, "Open menu").click();
  await button(phone, "Echo: sunrise").waitFor();
  await phone.waitForTimeout(1000);
  assert.equal((await deletions()).length, 1);
});

test("a new chat stays deleted, though its first prompt arrives late, after the app has ended", async () => {
  const [phone, other] = await openPhones();
  await app.server("/test/next", { path: "/v2/thread/unified", delay: 2500 });
  await ask(phone, "Echo: late");
  await button(phone, "Chat options").click();
  await choose(phone, "Delete");
  await confirm(phone, "Delete");
  await phone.waitForTimeout(1000);
  await phone.goto("about:blank");
  await phone.waitForTimeout(2000);
  await other.reload();
  await button(other, "Open menu").click();
  await button(other, "Echo: late").waitFor();

  await phone.goto("/");
  await ask(phone, "Echo: next");
  await answerFinished(phone);
  await button(phone, "Open menu").click();
  await button(phone, "Echo: next").waitFor();
  assert.equal(await button(phone, "Echo: late").count(), 0);
  await eventually(async () => {
    await other.reload();
    await button(other, "Open menu").click();
    await button(other, "Echo: next").waitFor();
    assert.equal(await button(other, "Echo: late").count(), 0);
  });
});

test("chats that are deleted right before a log-out are gone, though their requests are slow", async () => {
  const page = await app.open();
  await signIn(page);
  await app.server("/test/next", { path: "/v1/user/history/*", method: "DELETE", delay: 8000 });
  await button(page, "Open menu").click();
  for (const chat of ["Why the sky is blue", "Running in the morning", "Dinner with two lemons"]) {
    await remove(page, chat);
  }
  await button(page, /^Account settings/)
    .last()
    .click();
  await button(page, "Log out").click();
  await confirm(page, "Log out");
  await button(page, "Log in").waitFor();
  const paths = (await deletions()).map(({ path }) => path.split("/").at(-1));
  assert.deepEqual(new Set(paths), new Set(["sky", "habit", "pasta"]));
});
