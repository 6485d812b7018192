/*
 * Sends prompts through the page and waits for what then appears in it. One test stops an answer
 * midway and opens its chat again by id; the other gets a refusal, then a broken connection, and
 * tries again. Both use the one app below, but each opens a page and signs in for itself.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import { ask, button, promptField, signIn, useApp, waitForValue } from "./support/app.ts";

const app = useApp();

const PROMPT = "How do I learn the piano, slow please";

test("a prompt is answered, can be stopped, and its chat opens again from its address", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, PROMPT);
  await waitForValue(promptField(page), "");

  // The click on stop has to wait for a part of the answer, or there might be nothing to stop yet.
  await page.getByText(/^Test yourself/).waitFor();
  await button(page, "Stop generating").click();
  await button(page, "Send message").waitFor();
  // The rest would come at once if the answer went on.
  await app.server("/test/pace", { times: 100 });
  await page.waitForTimeout(1000);
  // count() doesn't wait, so only the pause above gives an answer that still runs the time to show
  // this text.
  assert.equal(await page.getByText(/three weeks/).count(), 0);

  const [turn] = await app.sentBodies<{ chatId: string }>("/v2/thread/unified");
  await page.reload();
  await promptField(page).waitFor();
  await page.goto(`/?chatId=${turn?.chatId}`);
  await page.getByText(PROMPT).waitFor();
  await button(page, "New chat").waitFor();
});

test("a refused prompt and a lost connection say so, and the next try is answered", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await ask(page, "refusal");
  await page.getByText("Zephal can't help with this request. Try rephrasing it.").waitFor();

  // With times: 1 only the next request is cut off, so the one from "Try again" gets through.
  await page.route("**/v2/thread/unified", (route) => route.abort("connectionreset"), { times: 1 });
  await ask(page, "What is the capital of France?");
  await page.getByText("Connection lost. Check your internet and try again.").waitFor();
  await button(page, "Try again").last().click();
  await page.getByText("Paris").waitFor();
});
