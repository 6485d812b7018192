import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { signIn, useApp } from "./support/app.ts";

const app = useApp();

const PROMPT = "How do I learn the piano, slow please";

const control = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function ask(page: Page, prompt: string) {
  await page.getByPlaceholder("Ask anything").fill(prompt);
  await control(page, "Send message").click();
}

test("a prompt is answered, can be stopped, and its chat opens again from its address", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, PROMPT);
  assert.equal(await page.getByPlaceholder("Ask anything").inputValue(), "");

  // The chat's text, once a few words of the answer stand beside the prompt.
  const main = page.locator(".legend-list-content-container");
  await page.waitForFunction(
    (prompt) => {
      const text = document.querySelector<HTMLElement>(".legend-list-content-container")?.innerText ?? "";
      return text.length > prompt.length + 120;
    },
    PROMPT,
    { timeout: 20_000 },
  );
  await control(page, "Stop generating").click();
  await control(page, "Send message").waitFor();
  const stopped = await main.innerText();
  await page.waitForTimeout(500);
  assert.equal(await main.innerText(), stopped, "nothing more arrives after the stop");

  const [turn] = (await app.service("/test/calls?path=/v2/thread/unified")) as { body: { chatId: string } }[];
  await page.reload();
  await page.getByPlaceholder("Ask anything").waitFor();
  await page.goto(`/?chatId=${turn?.body.chatId}`);
  await page.getByText(PROMPT).waitFor();
  await control(page, "New chat").waitFor();
});

test("a refused prompt and a lost connection say so, and the next try is answered", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await ask(page, "refusal");
  await page.getByText("Zephal can't help with this request. Try rephrasing it.").waitFor();

  await page.route("**/v2/thread/unified", (route) => route.abort("connectionreset"), { times: 1 });
  await ask(page, "What is the capital of France?");
  await page.getByText("Connection lost. Check your internet and try again.").waitFor();
  await control(page, "Try again").click();
  await page.getByText("Paris").waitFor();
});
