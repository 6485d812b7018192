/*
 * Drives the app in a browser against a test server and checks both what the screen shows and what
 * was sent to the chat endpoint. One test picks a chat model and an image model by hand, then
 * returns the chat model to automatic choice. The other mentions a chat in a prompt and opens that
 * chat from the sent message. Both read the request body through `turnOf`, which finds a turn by
 * its prompt.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { ask, button, eventually, promptField, signIn, useApp } from "./support/app.ts";

const app = useApp();

type Turn = {
  model: string;
  message: { content: string };
  metadata: { zephalMagic: boolean; preferredImageModel?: string; referencedChats: string[] };
};

/** The request for a prompt, which is on screen before its request is sent. */
const turnOf = (prompt: string) =>
  eventually(async () => {
    const turns = await app.sentBodies<Turn>("/v2/thread/unified");
    // Compares only the end of the content, because a referenced chat puts a `<chat-ref>` tag in
    // front of the typed text.
    const turn = turns.find(({ message }) => message.content.endsWith(prompt));
    assert.ok(turn, `"${prompt}" was not sent`);
    return turn;
  });

async function openPicker(page: Page): Promise<void> {
  await button(page, "Add to chat").click();
  await button(page, /^Select model/).click();
  await page.getByPlaceholder("Search models").waitFor();
}

test("the chosen models answer, and automatic choice can have them back", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await openPicker(page);
  await button(page, "Use Magic, recommended").and(page.locator("[aria-current=true]")).waitFor();

  await page.getByPlaceholder("Search models").fill("opus");
  // Once Sonnet is gone the search has taken effect, so the next click lands in the filtered list.
  await button(page, "Use Claude Sonnet 5.5").waitFor({ state: "hidden" });
  await button(page, "Use Claude Opus 5.5").click();
  await button(page, "Image").click();
  // The search text outlives the switch to image models, where “opus” matches nothing, so it has
  // to be cleared before an image model can be picked.
  await page.getByText("No models match “opus”.").waitFor();
  await page.getByPlaceholder("Search models").fill("");
  await button(page, "Use Nano Banana 2").click();
  await page.getByText("Claude Opus 5.5 with Nano Banana 2").waitFor();
  await button(page, "Done").click();

  await ask(page, "Hello");
  await page.getByLabel("Claude Opus 5.5 and Nano Banana 2").waitFor();
  const turn = await turnOf("Hello");
  assert.equal(turn.model, "claude-opus-5.5");
  assert.equal(turn.metadata.zephalMagic, false);
  assert.equal(turn.metadata.preferredImageModel, "google/nano-banana-2");

  await openPicker(page);
  await button(page, "Use Magic, recommended").click();
  await button(page, "Done").click();
  await ask(page, "And now?");
  // Magic takes back only the chat model. The image model chosen earlier still stands beside it.
  await page.getByLabel("Zephal and Nano Banana 2").waitFor();
  assert.equal((await turnOf("And now?")).metadata.zephalMagic, true);
});

test("a prompt refers to another chat, which opens from it", async () => {
  const page = await app.open();
  await signIn(page);
  await promptField(page).pressSequentially("Shorter than @");
  await page.getByPlaceholder("Search chats").fill("lisbon");
  await button(page, "Reference Three days in Lisbon").click();
  await button(page, "Remove Three days in Lisbon").click();
  // The typed “@” starts the chat search and doesn't stay in the prompt: “Shorter than @” followed
  // by “please” is sent as “Shorter than please”.
  await promptField(page).pressSequentially("@");
  await button(page, "Reference Three days in Lisbon").click();
  // `keyboard.type` writes to whatever has the focus, so the prompt must have it back first.
  await promptField(page).and(page.locator(":focus")).waitFor();
  await page.keyboard.type("please");
  await button(page, "Send message").click();

  const link = page.getByRole("link", { name: "Open Three days in Lisbon" });
  await link.waitFor();
  const { message, metadata } = await turnOf("Shorter than please");
  const [lisbon] = metadata.referencedChats;
  assert.equal(
    message.content,
    `<chat-ref data-id="${lisbon}" data-label="Three days in Lisbon"></chat-ref> Shorter than please`,
  );
  await link.press("Enter");
  await page.waitForURL(`**/?chatId=${lisbon}`);
});
