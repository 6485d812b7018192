import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { answerFinished, ask, button, eventually, restingPlace, signIn, useApp } from "./support/app.ts";

const app = useApp();

const card = (page: Page) => page.getByRole("heading", { name: "Before generating the video" });
const whenPlaying = (page: Page, isPlaying: boolean) =>
  page.waitForFunction((expected) => document.querySelector("video")?.paused === !expected, isPlaying);

test("a video is made as the user wants it, and plays while it is in view", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await app.server("/test/pace", { times: 4 });
  await ask(page, "Make a video of the sea");

  await card(page).waitFor();
  await page.locator("textarea").first().fill("A stormy sea at night, with a lighthouse.");
  await button(page, "Duration: 5s").click();
  await button(page, "8s").click();
  await button(page, "Aspect ratio: 16:9").click();
  await button(page, "9:16").click();
  await page.getByRole("switch", { name: "Generate audio" }).click();
  await page.getByText("48", { exact: true }).waitFor();
  await button(page, "Generate video").dblclick();

  await whenPlaying(page, true);
  const { width, height } = await restingPlace(page.locator("video"));
  assert.ok(Math.abs(width / height - 9 / 16) < 0.01);
  const replies = await app.sentBodies<{ event: { data: object } }>("/v1/thread/message");
  assert.deepEqual(
    replies.map(({ event }) => event.data),
    [
      {
        ...replies[0]!.event.data,
        duration: 8,
        aspectRatio: "9:16",
        shouldGenerateAudio: true,
        editedPrompt: "A stormy sea at night, with a lighthouse.",
      },
    ],
  );
  await card(page).waitFor({ state: "hidden" });
  const [saved] = await Promise.all([page.waitForEvent("download"), button(page, "Save video").click()]);
  assert.equal(saved.suggestedFilename(), "sea-9x16.mp4");

  await ask(page, "A plain answer about tides");
  await whenPlaying(page, false);
  // While an answer arrives, the list would scroll away from the video.
  await answerFinished(page);
  await page.locator("video").scrollIntoViewIfNeeded();
  await whenPlaying(page, true);
});

const openChat = async (page: Page, title: string) => {
  await button(page, "Open menu").click();
  await button(page, title).first().click();
};

test("a proposal waits as it was left, and can be declined, which ends the answer", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "Make a video of the sea");
  await page.locator("textarea").first().fill("A calm sea, as the gulls see it at noon.");
  await page.getByRole("switch", { name: "Generate audio" }).click();
  await openChat(page, "Why the sky is blue");
  await card(page).waitFor({ state: "detached" });
  await openChat(page, "Make a video of the sea");
  await page.getByText("A calm sea, as the gulls see it at noon.").waitFor();
  await page.getByRole("switch", { name: "Generate audio", checked: true }).waitFor();

  await button(page, "Cancel").click();
  await page.getByText("Video generation cancelled.").waitFor();
  await answerFinished(page);
  await page.getByText("Video generation cancelled.").waitFor({ state: "hidden" });
});

test("a proposal outlives its stream: it can be accepted after a restart, and a phone that comes late gets the video", async () => {
  await app.server("/test/pace", { times: 4 });
  const page = await app.open();
  await signIn(page);
  await ask(page, "Make a video of the waves");
  await card(page).waitFor();
  await page.reload();
  const late = await app.open();
  await signIn(late);
  for (const phone of [page, late]) {
    await openChat(phone, "Make a video of the waves");
    await card(phone).waitFor();
  }
  await button(page, "Generate video").click();
  await button(late, "Generate video").click();
  for (const phone of [page, late]) {
    await whenPlaying(phone, true);
    await card(phone).waitFor({ state: "hidden" });
  }
});

test("an answer may propose a second video, and Stop declines it", async () => {
  await app.server("/test/pace", { times: 4 });
  const page = await app.open();
  await signIn(page);
  await ask(page, "Make two videos of the sea");
  await button(page, "Generate video").click();
  await whenPlaying(page, true);
  await button(page, "Generate video").waitFor();
  await button(page, "Stop generating").click();
  await page.getByText("Video generation cancelled.").waitFor();
  await eventually(async () => {
    const replies = await app.sentBodies<{ event: { status: string } }>("/v1/thread/message");
    assert.equal(replies.at(-1)!.event.status, "DECLINED");
  });
});

test("two videos can be asked for at once, and each question is answered by itself", async () => {
  await app.server("/test/pace", { times: 4 });
  const page = await app.open();
  await signIn(page);
  await ask(page, "Make two videos at once");
  await page.getByText("Waiting for your confirmation").first().waitFor();
  const generate = button(page, "Generate video");
  await generate.nth(1).click();
  await whenPlaying(page, true);
  await generate.click();
  await page.waitForFunction(() => document.querySelectorAll("video").length === 2);
  await answerFinished(page);
  await card(page).first().waitFor({ state: "hidden" });
});

test("a refused video gives its reason, also after a restart", async () => {
  await app.server("/test/pace", { times: 4 });
  const page = await app.open();
  await signIn(page);
  await ask(page, "Refused video");
  await button(page, "Generate video").click();
  for (const restart of [false, true]) {
    if (restart) {
      await page.reload();
      await openChat(page, "Refused video");
    }
    await page.getByText("Zephal can't help with this request. Try rephrasing it.").waitFor();
    await button(page, "Try again").waitFor();
    await page.getByText("Video generation", { exact: true }).waitFor();
    await page.getByRole("progressbar", { name: "Generating video" }).waitFor({ state: "detached" });
  }
});

test("a video that is stopped or left while it is made comes as soon as the server has it", async () => {
  const page = await app.open();
  await signIn(page);
  /** Asks for a video that is being made until the pace is set again. */
  const beginVideo = async (prompt: string) => {
    await app.server("/test/pace", { times: 4 });
    await ask(page, prompt);
    await button(page, "Generate video").waitFor();
    await app.server("/test/pace", { times: 0 });
    await button(page, "Generate video").click();
    await page.getByText("Generating video…").waitFor();
  };
  await beginVideo("Make a video of the tide");
  await button(page, "Stop generating").click();
  await page.getByText("Video generation", { exact: true }).waitFor();
  await app.server("/test/pace", { times: 4 });
  await whenPlaying(page, true);
  await page.getByText("Video generated").waitFor();

  await beginVideo("Make a video of the dunes");
  await page.reload();
  await openChat(page, "Make a video of the tide");
  await page.getByRole("progressbar", { name: "Generating video" }).waitFor();
  await app.server("/test/pace", { times: 4 });
  await page.waitForFunction(() => document.querySelectorAll("video").length === 2);
});
