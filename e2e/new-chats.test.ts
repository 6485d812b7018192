/*
 * Checks that chats and prompts survive when a new chat begins under bad conditions: a slow or
 * failing look-up, a restart, a lost answer or an unfinished dictation. `openPhone` signs in and
 * then puts a handler in front of the requests for a single chat's history. `answer` asks and
 * waits until the reply is complete. `checkElsewhere` opens a second page for the same user, so
 * what it finds comes from the server and not from the state of the first page.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import { setTimeout as pause } from "node:timers/promises";

import type { Page, Route } from "playwright-core";

import {
  answerFinished,
  ask,
  button,
  choose,
  confirm,
  eventually,
  promptField,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";
import { installRecogniser, say } from "./support/voice.ts";

const app = useApp();

const FRANCE = "What is the capital of France?";
const ITALY = "What is the capital of Italy?";
const LOST = "Connection lost. Check your internet and try again.";

/**
 * After the 8 seconds the page may have left or closed, and `continue` then rejects. The empty
 * catch keeps that from failing the test.
 */
const takeLong = (route: Route) => pause(8000).then(() => route.continue().catch(() => {}));
const fail = (route: Route) => route.abort("connectionreset");

/** Opens a phone whose requests for the messages of a chat take long or fail. */
async function openPhone(lookUp: (route: Route) => Promise<void>): Promise<Page> {
  const page = await app.open();
  await signIn(page);
  // Matches one chat's address, with nothing after its id. Methods other than GET go through, so a
  // deletion still reaches the server while look-ups fail.
  await page.route(/\/v1\/user\/history\/[^/]+$/, (route) =>
    route.request().method() === "GET" ? lookUp(route) : route.continue(),
  );
  return page;
}

async function answer(page: Page, prompt: string, text: string): Promise<void> {
  await ask(page, prompt);
  await page.getByText(text).first().waitFor();
  await answerFinished(page);
}

/** Another phone of the same user shows each prompt with its answer, in a chat of its own. */
async function checkElsewhere(chats: Record<string, string>): Promise<void> {
  const other = await app.open();
  await signIn(other);
  for (const [prompt, text] of Object.entries(chats)) {
    await button(other, "Open menu").click();
    // The menu names a chat after its prompt without the question mark.
    await button(other, prompt.replace("?", "")).click();
    // The drawer must be gone before the answer is looked for, so that the text is found in the
    // opened chat.
    await button(other, "Close drawer").waitFor({ state: "detached" });
    await other.getByText(text).first().waitFor();
  }
}

for (const { name, lookUp, leave } of [
  { name: "takes long", lookUp: takeLong, leave: (page: Page) => button(page, "New chat").click() },
  { name: "fails", lookUp: fail, leave: (page: Page) => button(page, "New chat").click() },
  { name: "is cut off by a restart", lookUp: takeLong, leave: (page: Page) => page.goto("/") },
]) {
  test(`an answered chat stays as it is when the next one begins while its look-up ${name}`, async () => {
    const page = await openPhone(lookUp);
    await answer(page, FRANCE, "Paris");
    await leave(page);
    // Waits for the old chat to leave the screen and for an empty prompt, so that the second
    // question starts in the new chat.
    await page.getByText("Paris").first().waitFor({ state: "detached" });
    await waitForValue(promptField(page), "");
    await answer(page, ITALY, "Rome");
    await checkElsewhere({ [FRANCE]: "Paris", [ITALY]: "Rome" });
  });
}

test("an answered chat that can't be looked up is deleted for all phones", async () => {
  const page = await openPhone(fail);
  await answer(page, FRANCE, "Paris");
  await button(page, "Chat options").click();
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await eventually(async () => {
    const deletions = await app.server("/test/calls?path=/v1/user/history/*&method=DELETE");
    // Exactly one deletion may arrive: none would leave the chat on the server, and two would mean
    // a repeated request.
    assert.equal((deletions as unknown[]).length, 1);
  });
  const other = await app.open();
  await signIn(other);
  await button(other, "Open menu").click();
  // Waits for another chat in the list first. Without it, the count of 0 below could merely mean
  // that the list hasn't loaded.
  await button(other, "Running in the morning").waitFor();
  assert.equal(await button(other, FRANCE.replace("?", "")).count(), 0);
});

test("a prompt whose answer was lost comes back in the next chat, and hides nothing when something else is asked", async () => {
  const page = await openPhone(fail);
  // The server handles the prompt but its reply never arrives, which is why the other phone finds
  // “Paris” at the end although this one showed an error.
  await app.server("/test/next", { path: "/v2/thread/unified", isResponseLost: true });
  await ask(page, FRANCE);
  await page.getByText(LOST).waitFor();
  await button(page, "New chat").click();
  await waitForValue(promptField(page), FRANCE);
  await answer(page, ITALY, "Rome");
  await checkElsewhere({ [FRANCE]: "Paris", [ITALY]: "Rome" });
});

test("a new chat takes over what is still being dictated in one that was never sent", async () => {
  const page = await app.open();
  await page.context().grantPermissions(["microphone"]);
  // An init script runs only when a page loads, so the reload is what puts the speech recogniser
  // in place.
  await page.addInitScript(installRecogniser);
  await page.reload();
  await signIn(page);
  // Every send fails from here on, so the chat with the first prompt never reaches the server.
  await page.route("**/v2/thread/unified", fail);
  await ask(page, FRANCE);
  await page.getByText(LOST).waitFor();
  await button(page, "Dictate message").click();
  await say(page, "And of Italy", true);
  await button(page, "New chat").click();
  // The unsent prompt comes first and the dictated words follow after a blank line.
  await waitForValue(promptField(page), `${FRANCE}\n\nAnd of Italy`);
});
