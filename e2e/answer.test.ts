/*
 * Checks what surrounds an answer: its steps, sources, copying and rating, the selection of
 * formulas, and the code that is fetched late for formulas and crafts. Each test opens its own
 * page and signs in, then asks a prompt or opens a stored chat. Failures are staged either at the
 * test server or by blocking requests in the browser, and the same page must then recover.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import { ask, button, choose, restingPlace, signIn, useApp } from "./support/app.ts";

/**
 * The same path makes the next rating fail and later finds the ratings that were sent.
 */
const SURVEY = "/v1/user/survey/collect-survey-data";

const app = useApp();

test("an answer shows its steps and sources, and can be copied and rated", async () => {
  const page = await app.open();
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await signIn(page);
  await app.server("/test/pace", { times: 4 });
  await ask(page, "sources");

  // The label changes to Copied before the clipboard is read, so the read can't come too early.
  await button(page, "Copy message").click();
  await button(page, "Copied").waitFor();
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  assert.match(copied, /electricity\. \[1\]/);

  // Asking for the collapsed state makes sure that this press opens the steps and doesn't close
  // them.
  await page.getByRole("button", { name: "Searched the web · 4 results", expanded: false }).click();
  await page.getByRole("link", { name: "Heat pumps in old houses: a field study, example.org" }).waitFor();

  await button(page, "4 sources").click();
  // The route belongs to the context because the source opens in a new tab, which a route on this
  // page wouldn't cover. The reply is made up here, so the test needs no outside network.
  await page.context().route("https://www.example.org/**", (route) => route.fulfill({ body: "A field study" }));
  // Listening starts together with the click. If it started afterwards, the new tab could already
  // have been missed.
  const [source] = await Promise.all([
    page.context().waitForEvent("page"),
    page.getByRole("link", { name: "Heat pumps in old houses: a field study", exact: true }).click(),
  ]);
  await source.getByText("A field study").waitFor();
  await source.close();
  await page.goBack();

  // The spaces around the comment are deliberate: the body checked below must hold the trimmed
  // "Too short".
  const rate = async () => {
    await button(page, "Rate response").click();
    await choose(page, "Bad response");
    await page.getByPlaceholder("What could we do better? (optional)").fill(" Too short ");
    await button(page, "Submit").click();
  };
  // The first try meets a 500 and must say so. The second goes through the same steps and must
  // succeed.
  await app.server("/test/next", { path: SURVEY, status: 500 });
  await rate();
  await page.getByText("Couldn't send feedback").waitFor();
  await button(page, "OK").click();
  await rate();
  await page.getByLabel("Rated bad").waitFor();
  const ratings = await app.sentBodies<Record<string, unknown>>(SURVEY);
  // The last body belongs to the second try. Without any body, the empty object makes the
  // comparison below fail with a readable difference.
  const { sentiment, answer } = ratings.at(-1) ?? {};
  assert.deepEqual({ sentiment, answer }, { sentiment: "negative", answer: { value: ["Too short"] } });
});

test("the steps of a stored answer open below the line that was pressed", async () => {
  const page = await app.open();
  await signIn(page);
  await page.goto("/?chatId=heat-pump");
  const steps = button(page, "Thought and searched the web · 4 results");
  await button(page, "Copy message").click();
  // The position is taken before the press and compared in full at the end, so a shift by a single
  // pixel fails the test.
  const before = await restingPlace(steps);
  await steps.click();
  await page.getByRole("link", { name: /^Which renovation steps pay off first/ }).waitFor();
  // If the list still followed the end of the chat, it would have scrolled by then.
  await page.waitForTimeout(800);
  assert.deepEqual(await steps.boundingBox(), before);
});

test("text that is selected by hand is copied with its formulas", async () => {
  const page = await app.open();
  await signIn(page);
  await ask(page, "Echo: Let $n^2$ be $f(x)$, as above.");
  const formula = page.getByRole("img", { name: "n²" });
  // The selection covers the whole paragraph around the drawn formula. Its text must read n² where
  // the drawing stands, though an image has no text of its own.
  const selected = await formula.evaluate((drawing) => {
    getSelection()!.selectAllChildren(drawing.closest("[dir=auto]")!);
    return String(getSelection());
  });
  assert.equal(selected, "Let n² be f(x), as above.");
});

test("what an answer needs for its formulas and crafts is fetched once there is a network", async () => {
  const page = await app.open();
  await signIn(page);
  // A name such as /mathjax-1a2b.js matches. The middle part varies, so it isn't spelled out.
  const code = /\/(?:mathjax|craft-frame)-\w+\.js$/;
  await page.route(code, (route) => route.abort());
  await ask(page, "Echo: - [x] Find $a^2$");
  await button(page, "Copy message").waitFor();
  // The plain text a² has to be seen while the code is still blocked. Only then is the route
  // lifted, and the drawing must replace the text without a reload.
  await page.getByText("a²", { exact: true }).waitFor();
  await page.unroute(code);
  await page.getByRole("img", { name: "a²" }).waitFor();
  assert.ok(await page.getByRole("checkbox", { name: "Find a²" }).isChecked());

  await page.route(code, (route) => route.abort());
  // The listener is set before the page is opened. Waiting for a real failure proves that the
  // frame's code was asked for in vain before the route is lifted.
  const failure = page.waitForEvent("requestfailed", (request) => code.test(request.url()));
  await page.goto("/?chatId=breathing");
  await button(page, /Web page/).click();
  await failure;
  await page.unroute(code);
  await page.locator("iframe").waitFor();
});
