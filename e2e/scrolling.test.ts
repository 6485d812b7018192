import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { answerFinished, ask, button, eventually, HELD, promptField, signIn, useApp } from "./support/app.ts";
import { moveKeyboard } from "./support/keyboard.ts";

const app = useApp();

/** The top of a prompt's text while it is answered: its row begins at 80, and its bubble has a padding of 10. */
const PROMPT_TOP = 90;

/** Opens a chat, by default with animations, and answers that are written `pace` times faster than usual. */
async function openChat(
  pace: number,
  path?: string,
  reducedMotion: "reduce" | "no-preference" = "no-preference",
): Promise<Page> {
  const page = await app.open({ reducedMotion });
  await signIn(page);
  await app.server("/test/pace", { times: pace });
  if (path) await page.goto(path);
  return page;
}

/** All places at which a text of the chat is drawn during the given time. */
function placesOf(page: Page, text: string, ms: number): Promise<(number | undefined)[]> {
  return page.evaluate(
    async ([text, ms]) => {
      const places = new Set<number | undefined>();
      const isShown = (element: Element) => element.childElementCount === 0 && element.textContent === text;
      const end = performance.now() + ms;
      while (performance.now() < end) {
        const element = [...document.querySelectorAll(".legend-list-content-container *")].findLast(isShown);
        places.add(element && Math.round(element.getBoundingClientRect().top));
        await new Promise(requestAnimationFrame);
      }
      return [...places];
    },
    [text, ms] as const,
  );
}

/** A line to read, and its place, once it rests there. */
const restingLine = (page: Page) =>
  eventually(async () => {
    const texts = await page
      .locator(".legend-list-content-container *")
      .evaluateAll((elements) =>
        elements
          .filter((element) => element.childElementCount === 0 && element.getBoundingClientRect().top > 250)
          .map((element) => element.textContent ?? ""),
      );
    const text = texts.find((text) => text.length > 30);
    assert.ok(text);
    const [place, ...others] = await placesOf(page, text, 300);
    assert.ok(place !== undefined && others.length === 0);
    return { text, place };
  });

/** Waits until a prompt has scrolled to its place near the top. */
const promptArrives = (page: Page, prompt: string) =>
  eventually(async () => assert.deepEqual(await placesOf(page, prompt, 300), [PROMPT_TOP]));

/** Waits until the list has scrolled to its end. */
const listIsAtEnd = (page: Page) =>
  eventually(async () => {
    const distance = await page.locator(".legend-list-content-container").evaluate((content) => {
      const list = content.parentElement!;
      return Math.round(list.scrollHeight - list.clientHeight - list.scrollTop);
    });
    assert.equal(distance, 0);
  });

for (const [pace, motion] of [
  [1, "no-preference"],
  [20, "no-preference"],
  [20, "reduce"],
] as const) {
  test(`a prompt rests near the top, whatever stands above it, at ${pace} times the pace, motion: ${motion}`, async () => {
    const page = await openChat(pace, undefined, motion);
    for (const prompt of ["Long: rivers", "What is the capital of France?", "Long: hills"]) {
      await ask(page, prompt);
      await promptArrives(page, prompt);
      assert.deepEqual(await placesOf(page, prompt, 1500), [PROMPT_TOP], prompt);
      await answerFinished(page);
      assert.deepEqual(await placesOf(page, prompt, 500), [PROMPT_TOP], `${prompt}, answered`);
    }
  });
}

test("no button leads to the latest message while a prompt scrolls to its place", async () => {
  const page = await openChat(1, "/?chatId=heat-pump");
  const latest = page.getByTestId("scroll-to-bottom");
  await latest.waitFor();
  await listIsAtEnd(page);
  const offers = latest.evaluate(async (button) => {
    let count = 0;
    for (const end = performance.now() + 3000; performance.now() < end; await new Promise(requestAnimationFrame)) {
      count += Number(button.closest("[inert]") === null);
    }
    return count;
  });
  await ask(page, "What is the capital of France?");
  assert.equal(await offers, 0);
});

// The server stores the prompt of a refusal, but not that of a failure.
for (const prompt of ["refusal", "failure"]) {
  test(`an answer that is asked for again leaves its prompt where it is: ${prompt}`, async () => {
    const page = await openChat(4);
    await ask(page, "What is the capital of France?");
    await answerFinished(page);
    await ask(page, prompt);
    await button(page, "Try again").waitFor();
    await promptArrives(page, prompt);
    // The app ignores a tap on a button that has just appeared, and the test's browser scrolls the list to try again.
    await page.waitForTimeout(600);
    const places = placesOf(page, prompt, 3000);
    await button(page, "Try again").click();
    assert.deepEqual(await places, [PROMPT_TOP]);
  });
}

test("in a chat that is opened again, the end of an answer is followed while its steps open and close", async () => {
  const page = await openChat(1, "/?chatId=sky");
  await app.server("/test/next", { path: "/v2/thread/unified", status: 500 });
  await ask(page, "search the web for heat pumps");
  await button(page, "Try again").waitFor();
  await page.reload();
  await button(page, "Try again").click();
  await page.getByText("So the test costs nothing").waitFor();
  await answerFinished(page);
  await listIsAtEnd(page);
});

test("a reader stays with the text while the answer grows and ends, and follows it once its end is asked for", async () => {
  const page = await openChat(1);
  await ask(page, "Long: rivers");
  await page.waitForFunction(
    () => document.querySelector<HTMLElement>(".legend-list-content-container")!.innerText.length > 1500,
  );
  await page.mouse.move(200, 500);
  await page.mouse.wheel(0, 500);
  await page.waitForTimeout(500);
  const { text, place } = await restingLine(page);
  assert.deepEqual(await placesOf(page, text, 2000), [place]);
  await button(page, "Scroll to latest message").click();
  await answerFinished(page);
  await listIsAtEnd(page);
});

test("who reads the answer to an edited prompt from its top stays there when it ends", async () => {
  const page = await openChat(4, "/?chatId=sky");
  await page.getByText("Why is the sky blue and the sunset red?").last().click(HELD);
  await button(page, "Edit").click();
  await page.getByRole("textbox", { name: "Edit", exact: true }).fill("Long: skies");
  await button(page, "Send edited message").click();
  await button(page, "Scroll to latest message").waitFor();
  const { text, place } = await restingLine(page);
  await answerFinished(page);
  assert.deepEqual(await placesOf(page, text, 1500), [place]);
});

for (const { prompt, nearEnd, last, motion, slowdown } of [
  { prompt: "plain", nearEnd: "so I know only", last: "Rate response", motion: "no-preference", slowdown: 1 },
  { prompt: "plain", nearEnd: "so I know only", last: "Rate response", motion: "reduce", slowdown: 4 },
  { prompt: "search the web", nearEnd: "so I know only", last: "4 sources", motion: "reduce", slowdown: 1 },
  { prompt: "a backpack", nearEnd: "If you mostly", last: "Sponsored", motion: "no-preference", slowdown: 4 },
] as const) {
  test(`who reads at an answer's end sees what comes with it: ${last}, motion: ${motion}, ${slowdown} times slower`, async () => {
    const page = await openChat(0.3, undefined, motion);
    await page.setViewportSize({ width: 360, height: 640 });
    const device = await page.context().newCDPSession(page);
    await device.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
    await ask(page, prompt);
    await page.getByText(nearEnd).waitFor();
    await app.server("/test/pace", { times: 0 });
    await page.mouse.move(200, 300);
    // Into the empty space below the answer, and back until its text ends a little above the composer.
    await page.mouse.wheel(0, 2000);
    await page.waitForTimeout(500);
    await page.mouse.wheel(0, -220);
    await page.waitForTimeout(500);
    await app.server("/test/pace", { times: 1 });
    await answerFinished(page);
    await listIsAtEnd(page);
    const end = await page.getByLabel(last).or(page.getByText(last)).last().boundingBox();
    assert.ok(end!.y + end!.height < (await promptField(page).boundingBox())!.y);
  });
}

test("no empty space stays below an answer that ends while its reader scrolls over its end", async () => {
  const page = await openChat(1);
  await ask(page, "plain");
  await page.mouse.move(200, 300);
  let isOver = false;
  const end = answerFinished(page).finally(() => (isOver = true));
  // Some scrolls come after the answer's end.
  for (let later = 0; later < 10; later += Number(isOver)) {
    await page.mouse.wheel(0, later % 2 ? -20 : 60);
    await page.waitForTimeout(60);
  }
  await end;
  await promptArrives(page, "plain");
});

for (const { name, isGrowing } of [
  { name: "right after its chat has opened", isGrowing: false },
  { name: "while an answer is followed", isGrowing: true },
]) {
  test(`the text glides with the keyboard, and doesn't leap, ${name}`, async () => {
    const page = await openChat(4, "/?chatId=search-engine");
    await button(page, "Copy message").first().waitFor();
    if (isGrowing) {
      await ask(page, "Long: rivers");
      await button(page, "Scroll to latest message").click();
      await app.server("/test/pace", { times: 0 });
    }
    await listIsAtEnd(page);
    const list = page.locator(".legend-list-content-container").locator("..");
    for (const [from, to] of [
      [0, 300],
      [300, 0],
      [0, 300],
    ] as const) {
      const places = list.evaluate(async (list) => {
        const places = [list.scrollTop];
        for (const end = performance.now() + 1500; performance.now() < end; places.push(list.scrollTop))
          await new Promise(requestAnimationFrame);
        return places;
      });
      await moveKeyboard(page, from, to);
      const [first, ...later] = await places;
      // A list that follows an answer may begin a few points short of its end.
      const way = later.at(-1)! - first!;
      assert.ok(Math.abs(way - (to - from)) < 5, `It went ${way} points`);
      assert.ok(new Set(later).size > 4, `It was only seen at ${[...new Set(later)].join(", ")}`);
      await listIsAtEnd(page);
    }
  });
}

for (const chat of ["capitals", "arithmetic"]) {
  test(`a long saved chat opens at its end and comes back to it: ${chat}`, async () => {
    const page = await openChat(4, `/?chatId=${chat}`);
    const latest = button(page, "Scroll to latest message");
    const scrollToTop = () =>
      page.locator(".legend-list-content-container").evaluate((content) => content.parentElement!.scrollTo(0, 0));
    await button(page, "Copy message").first().waitFor();
    await listIsAtEnd(page);

    await scrollToTop();
    await latest.click();
    await latest.waitFor({ state: "hidden" });
    await listIsAtEnd(page);

    await scrollToTop();
    await ask(page, "And what comes next?");
    await promptArrives(page, "And what comes next?");
    assert.deepEqual(await placesOf(page, "And what comes next?", 1500), [PROMPT_TOP]);
  });
}
