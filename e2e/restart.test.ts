/*
 * Asks for facts with one-word or one-number answers, reloads the page and looks for those answers
 * again. Between the steps, the tests cut the connection, block a request or open a second tab, so
 * that what is shown has to survive it. Where an answer must be complete before the next step,
 * answerFinished comes first, since a city's name can appear while the answer is still arriving.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import { answerFinished, ask, button, eventually, hold, promptField, signIn, useApp } from "./support/app.ts";

const app = useApp();

test("prompts and answers are in their chat, and the chat in the drawer, right after a restart", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "What is the capital of France?");
  await page.getByText("Paris").first().waitFor();
  // This reload doesn't wait for the end of the answer, unlike those below, so it may come while
  // the answer is still arriving.
  await page.reload();
  await button(page, "Open menu").click();
  await button(page, "What is the capital of France").click();
  await page.getByText("Paris").first().waitFor();

  await ask(page, "What is the capital of Italy?");
  await page.getByText("Rome").first().waitFor();
  await answerFinished(page);
  await page.reload();
  await page.getByText("Rome").first().waitFor();
  await ask(page, "What is the capital of Spain?");
  await page.getByText("Madrid").first().waitFor();
  await answerFinished(page);
  await page.reload();
  // Turns from before the earlier reloads have to be there too, not just the latest one.
  for (const city of ["Paris", "Rome", "Madrid"]) await page.getByText(city).first().waitFor();
});

test("the latest answer is there right after a restart, also if its chat can't be loaded", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await signIn(page);
  await ask(page, "What is 7 × 191?");
  // 7 × 191 is 1337, and the pattern also takes it as 1,337 or 1.337.
  await page.getByText(/1[,.]?337/).waitFor();
  await answerFinished(page);
  // By then the chat has been loaded, but is not yet stored on the phone.
  await page.waitForTimeout(300);
  // From here on each request for this chat's history fails, so the answer can't come from there
  // after the reload.
  await page.route("**/v1/user/history/capitals", (route) => route.abort());
  await page.reload();
  await page.getByText(/1[,.]?337/).waitFor();
});

test("a prompt that found no connection is still there after a restart, to be sent again", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await signIn(page);
  await page.context().setOffline(true);
  await ask(page, "What is 7 × 191?");
  await page.getByText("Connection lost. Check your internet and try again.").waitFor();
  // The reload has to fetch the page itself, so the connection must be back before it.
  await page.context().setOffline(false);
  await page.reload();
  await page.getByText("What is 7 × 191?").waitFor();
  await button(page, "Try again").click();
  await page.getByText(/1[,.]?337/).waitFor();
});

test("two tabs with the same chat show each other's prompts", async () => {
  const one = await app.open({ path: "/?chatId=bakery-names" });
  await signIn(one);
  // A page of the same context shares its cookies and local storage, so this tab doesn't sign in
  // again.
  const other = await one.context().newPage();
  await other.goto("/?chatId=bakery-names");
  await promptField(other).waitFor();
  await ask(one, "What is the capital of Norway?");
  await one.getByText("Oslo").first().waitFor();
  await answerFinished(one);
  await ask(other, "What is the capital of Austria?");
  await other.getByText("Vienna").first().waitFor();
  // This tab has not been reloaded since the other one asked. Without the filter, first() could
  // settle on a hidden copy of the text and wait for it in vain.
  await other.getByText("Oslo").filter({ visible: true }).first().waitFor();
  await answerFinished(other);
  await other.reload();
  for (const city of ["Oslo", "Vienna"]) await other.getByText(city).first().waitFor();
});

test("an edit that fails leaves what follows as it was, and moves to the end with the next prompt", async () => {
  const page = await app.open({ path: "/?chatId=bakery-names" });
  await signIn(page);
  await ask(page, "What is the capital of France?");
  await page.getByText("Paris").first().waitFor();
  await answerFinished(page);
  await hold(page, /^What is the capital of France/);
  await button(page, "Edit").click();
  await page.getByRole("textbox", { name: "Edit", exact: true }).fill("What is the capital of Italy?");
  await page.context().setOffline(true);
  await button(page, "Send edited message").click();
  await page.getByText("Connection lost. Check your internet and try again.").waitFor();
  // Paris answers the prompt as it was before the edit, so it has to stay when the edit fails.
  await page.getByText("Paris").first().waitFor();
  await page.context().setOffline(false);

  await ask(page, "What is the capital of Spain?");
  await page.getByText("Madrid").first().waitFor();
  await answerFinished(page);
  await page.reload();
  await page.getByText("Madrid").first().waitFor();
  await button(page, "Try again").click();
  await page.getByText("Rome").first().waitFor();
  await eventually(async () => {
    const shown = await page.locator(".legend-list-content-container").innerText();
    // Only lines that start with a city count, in the order of the page. France keeps its place,
    // Spain follows, and the edited prompt comes last with Rome, though it was edited before Spain
    // was asked about.
    assert.deepEqual(shown.match(/^(Paris|Madrid|Rome)/gm), ["Paris", "Madrid", "Rome"]);
  });
});
