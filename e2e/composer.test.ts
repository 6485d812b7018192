/*
 * Tests how a prompt is written: the growth of the field, the full-screen editor, references with
 * @, dictation, and the edit of a prompt already sent. Text is entered either at once or key by
 * key, depending on whether the test cares about what happens between the letters. The dictation
 * tests replace the browser's speech recogniser before the page loads and then feed it words. Most
 * checks compare the exact value, place or focus of a field once it has settled.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import {
  ask,
  button,
  eventually,
  HELD,
  promptField,
  restingPlace,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";
import { installRecogniser, say } from "./support/voice.ts";

const app = useApp();

const lines = (count: number) => Array.from({ length: count }, (_, index) => `Line ${index + 1}`).join("\n");

/**
 * The height is compared again until it fits, because the field needs a moment to follow its text.
 */
const fieldIsHigh = (page: Page, height: number) =>
  eventually(async () => assert.equal((await promptField(page).boundingBox())?.height, height));

test("the prompt grows to five lines, outlives a reload, and is finished and sent on a page of its own", async () => {
  const page = await app.open();
  await signIn(page);
  const field = promptField(page);
  const expand = button(page, "Edit prompt full screen");

  const { height: one } = await restingPlace(field);
  await field.fill(lines(4));
  // A line is 22 high, so four lines add 66 to the height of one. Forty lines add 88 below, which
  // is the height of five lines, and the field stops there.
  await fieldIsHigh(page, one + 3 * 22);
  assert.equal(await expand.count(), 0);
  await field.fill(lines(40));
  await fieldIsHigh(page, one + 4 * 22);

  await page.reload();
  // The reload comes without sending or saving, so the draft must have been stored while it was
  // typed.
  await waitForValue(field, lines(40));

  await expand.click();
  const editor = page.getByRole("dialog");
  await editor.getByPlaceholder("Ask anything").fill("x".repeat(4001));
  await editor.getByText("This message is too long.").waitFor();
  // Typing on in the middle of a full prompt changes nothing and leaves the cursor there.
  await editor.getByPlaceholder("Ask anything").press("Control+Home");
  await page.keyboard.type("yy");
  const place = await editor
    .getByPlaceholder("Ask anything")
    .evaluate((field) => [(field as HTMLTextAreaElement).selectionStart, (field as HTMLTextAreaElement).value[0]]);
  // The cursor is still at 0 and the first letter is still x, so neither y was let in.
  assert.deepEqual(place, [0, "x"]);
  await editor.getByPlaceholder("Ask anything").fill(lines(40));
  await editor.getByPlaceholder("Ask anything").press("End");
  await page.keyboard.type(" and the last words");
  await editor.getByRole("button", { name: "Send message" }).click();
  await page.getByText("Line 40 and the last words").waitFor();
  await waitForValue(field, "");
  await fieldIsHigh(page, one);
});

test("every letter of a word that begins with @ is typed into the prompt, and Escape takes back an @ alone", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  const field = promptField(page);
  const sheet = page.getByRole("dialog", { name: "Reference a chat" });
  await field.focus();
  // The keys are sent one by one, because the sheet opens in the middle of the typing and must not
  // swallow the letters that follow.
  await page.keyboard.type("Explain @");
  await sheet.waitFor();
  await page.keyboard.type("Override and @");
  await sheet.getByRole("heading").waitFor();
  await page.keyboard.type("Deprecated @");
  await waitForValue(field, "Explain @Override and @Deprecated @");
  // Escape removes the last @ and leaves the space before it and both earlier words alone. The
  // typing below goes on from there without a new click into the field.
  await page.keyboard.press("Escape");
  await sheet.waitFor({ state: "detached" });
  await page.keyboard.type("in Java");
  await waitForValue(field, "Explain @Override and @Deprecated in Java");
});

test("dictated text follows typed text, also in a new chat, and a cancelled dictation changes nothing", async () => {
  const page = await app.open();
  await page.context().grantPermissions(["microphone"]);
  await page.addInitScript(installRecogniser);
  await page.reload();
  await signIn(page);
  const field = promptField(page);
  const dictate = button(page, "Dictate message");

  await field.fill("Remind me ");
  await dictate.click();
  // The unfinished "to wat" must be replaced by the finished phrase and not stay in front of it.
  await say(page, "to wat", false);
  await say(page, "to water the plants", true);
  await button(page, "Stop dictation").click();
  await waitForValue(field, "Remind me to water the plants");

  await dictate.click();
  await say(page, "never mind", true);
  await button(page, "Cancel dictation").click();
  // The send button is back once dictation has ended. Checking the field earlier could miss words
  // that arrive late.
  await button(page, "Send message").waitFor();
  await waitForValue(field, "Remind me to water the plants");

  // This time the typed text doesn't end with a space, so one has to be put in between "plants"
  // and "and". The first dictation followed a space and must not get a second.
  await dictate.click();
  await say(page, "and the herbs", true);
  // Dictation is neither stopped nor cancelled here. Going to a new chat has to keep what was
  // heard.
  await button(page, "Open menu").click();
  await button(page, "Chat").click();
  await button(page, "Close drawer").waitFor({ state: "detached" });
  await waitForValue(field, "Remind me to water the plants and the herbs");
});

test("the edit of a sent prompt ends dictation, keeps what was heard and has the focus", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await page.context().grantPermissions(["microphone"]);
  await page.addInitScript(installRecogniser);
  await page.reload();
  await signIn(page);
  await button(page, "Dictate message").click();
  await say(page, "And of Chile", true);
  // The search is limited to the list of messages, so the same words elsewhere on the page can't
  // be pressed by mistake.
  await page.locator(".legend-list-content-container").getByText("And the capital of Cuba?").click(HELD);
  await button(page, "Edit").click();
  await button(page, "Stop dictation").waitFor({ state: "detached" });
  const edited = page.getByRole("textbox", { name: "Edit", exact: true });
  await edited.and(page.locator(":focus")).waitFor();
  // No click comes before this key. It reaches the edited prompt only if that has the focus, with
  // the cursor at the end.
  await page.keyboard.type("!");
  await waitForValue(edited, "And the capital of Cuba?!");
  await page.keyboard.press("Escape");
  await waitForValue(promptField(page), "And of Chile");
});

test("back ends the edit of a sent prompt and leaves everything else open", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await ask(page, "Tell me about tides");
  await button(page, "Copy message").waitFor();
  const prompt = page.locator(".legend-list-content-container").getByText("Tell me about tides", { exact: true });
  await prompt.click(HELD);
  await button(page, "Edit").click();
  const edited = page.getByRole("textbox", { name: "Edit", exact: true });
  await edited.fill("Tell me about");
  await page.keyboard.press("Escape");
  await edited.waitFor({ state: "detached" });
  // This is asked once, right after the field is gone. A repeated check would wait until an
  // animation was over and then miss it.
  const isAnimated = await prompt.evaluate((text) =>
    document.getAnimations().some(({ effect }) => (effect as KeyframeEffect).target?.contains(text)),
  );
  assert.equal(isAnimated, false, "the prompt is there at once");
});

test("on a small phone, the buttons below an edited prompt stay above the keyboard", async () => {
  const page = await app.open();
  await page.setViewportSize({ width: 360, height: 640 });
  await signIn(page);
  await ask(page, lines(20));
  await button(page, "Copy message").waitFor();
  await page.getByText("Line 20").last().click(HELD);
  await button(page, "Edit").click();
  const { y, height } = await restingPlace(button(page, "Send edited message"));
  // The lower edge must lie above 350 on a screen 640 high, which leaves at least 290 below it for
  // a keyboard.
  assert.ok(y + height < 350);
});
