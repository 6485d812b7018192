import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { ask, signIn, useApp } from "./support/app.ts";

const app = useApp();

const card = (page: Page) => page.getByText("Before generating the video");
const whenPlaying = (page: Page, isPlaying: boolean) =>
  page.waitForFunction((expected) => document.querySelector("video")?.paused === !expected, isPlaying);

test("a video is made as the user wants it, and plays while it is in view", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await ask(page, "Make a video of the sea");

  await card(page).waitFor();
  await page.locator("textarea").first().fill("A stormy sea at night, with a lighthouse.");
  await page.getByRole("button", { name: "Duration: 5s" }).click();
  await page.getByRole("button", { name: "8s", exact: true }).click();
  await page.getByRole("button", { name: "Aspect ratio: 16:9" }).click();
  await page.getByRole("button", { name: "9:16", exact: true }).click();
  await page.getByRole("switch", { name: "Generate audio" }).click();
  await page.getByText("48", { exact: true }).waitFor();
  await page.getByRole("button", { name: "Generate video" }).dblclick();

  await whenPlaying(page, true);
  const shape = await page.locator("video").boundingBox();
  assert.ok(Math.abs(shape!.width / shape!.height - 9 / 16) < 0.01);
  const calls = (await app.service("/test/calls?path=/v1/thread/message")) as { body: { event: { data: object } } }[];
  assert.deepEqual(
    calls.map(({ body }) => body.event.data),
    [
      {
        ...calls[0]!.body.event.data,
        duration: 8,
        aspectRatio: "9:16",
        shouldGenerateAudio: true,
        editedPrompt: "A stormy sea at night, with a lighthouse.",
      },
    ],
  );
  await card(page).waitFor({ state: "hidden" });
  const [saved] = await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: "Save video" }).click(),
  ]);
  assert.equal(saved.suggestedFilename(), "sea-9x16.mp4");

  await ask(page, "A plain answer about tides");
  await whenPlaying(page, false);
  await page.locator("video").scrollIntoViewIfNeeded();
  await whenPlaying(page, true);
});

test("a proposal waits as it was left, and can be declined, which ends the answer", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "Make a video of the sea");
  await page.locator("textarea").first().fill("A calm sea, as the gulls see it at noon.");
  await page.getByRole("switch", { name: "Generate audio" }).click();
  const visit = async (chat: string) => {
    await page.getByRole("button", { name: "Open menu" }).click();
    await page.getByRole("button", { name: chat, exact: true }).first().click();
  };
  await visit("Why the sky is blue");
  await card(page).waitFor({ state: "detached" });
  await visit("Make a video of the sea");
  await page.getByText("A calm sea, as the gulls see it at noon.").waitFor();
  await page.getByRole("switch", { name: "Generate audio", checked: true }).waitFor();

  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByText("Video generation cancelled.").waitFor();
  await page.getByRole("button", { name: "Stop" }).waitFor({ state: "detached" });
  await page.getByText("Video generation cancelled.").waitFor({ state: "hidden" });
});
