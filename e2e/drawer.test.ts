import assert from "node:assert/strict";
import { test } from "node:test";
import { setTimeout as pause } from "node:timers/promises";

import {
  ask,
  button,
  choose,
  confirm,
  drag,
  eventually,
  hold,
  menuRows,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";

const app = useApp();

test("a chat is opened, renamed, pinned, moved, found and deleted from the drawer", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await button(page, "Open menu").click();
  await button(page, "Why the sky is blue").click();
  await page.getByText("Why is the sky blue and the sunset red?").waitFor();
  await page.waitForURL(/chatId=sky/);
  await button(page, "Close drawer").waitFor({ state: "detached" });

  await button(page, "Open menu").click();
  await hold(page, "Why the sky is blue");
  await choose(page, "Rename");
  await page.getByRole("textbox", { name: "Rename chat" }).fill("  Light in the air ");
  await choose(page, "Rename");
  await hold(page, "Light in the air");
  await choose(page, "Pin");
  const topmost = button(page, /^(Light in the air|Three days in Lisbon)$/).first();
  await topmost.and(button(page, "Light in the air")).waitFor();
  await hold(page, "Light in the air");
  await button(page, "Unpin").waitFor();
  await choose(page, "Move to folder");
  await choose(page, "New folder…");
  await page.getByRole("textbox", { name: "New folder" }).fill("Physics");
  // A double tap must not make two folders.
  await button(page, "Create").dblclick();

  await button(page, "Folders").click();
  await button(page, /^Physics/).click();
  await button(page, "Light in the air").waitFor();
  await button(page, "Back").click();

  await button(page, "Open menu").click();
  await button(page, "Search chats").click();
  const search = page.getByRole("searchbox", { name: "Search" });
  await page.mouse.move(200, 600);
  await page.mouse.wheel(0, 3000);
  // The first letter makes the list shorter, so that it scrolls back. That must not end the typing.
  await search.pressSequentially("light IN", { delay: 100 });
  await waitForValue(search, "light IN");
  await button(page, /^Light in the air/).click();
  await page.getByText("Why is the sky blue and the sunset red?").waitFor();

  await button(page, "Open menu").click();
  await hold(page, "Light in the air");
  await choose(page, "Delete");
  await page.getByText("“Light in the air” will be deleted permanently.").waitFor();
  await confirm(page, "Delete");
  await page.waitForURL(/newChat=/);
  await button(page, "Open menu").click();
  await button(page, "Running in the morning").waitFor();
  await button(page, "Light in the air").waitFor({ state: "detached" });
});

test("a refused change is undone, with a notice", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await app.server("/test/next", { path: "/v1/user/history/habit", method: "DELETE", status: 500 });
  await button(page, "Open menu").click();
  await hold(page, "Running in the morning");
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await page.getByText("Could not delete this chat").waitFor();
  await button(page, "OK").click();
  await button(page, "Running in the morning").waitFor();
});

test("a history that fails at the start and in its middle is still shown to its end", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  const history = "/v1/user/history";
  const fail = () => app.server("/test/next", { path: history, status: 503, times: 2 });
  let refusals = 0;
  page.on("response", (response) => (refusals += Number(response.status() === 503)));
  await fail();
  await signIn(page);
  await eventually(() => assert.equal(refusals, 2));

  await app.server("/test/calls/forget", {});
  await app.server("/test/next", { path: history, delay: 10 });
  await fail();
  await button(page, "Open menu").click();
  await button(page, "Running in the morning").waitFor();
  await page.getByText("Unable to load chat history.").waitFor();
  await page.waitForTimeout(1500);
  const requests = await app.sentBodies<{ page: number }>(history);
  assert.deepEqual(
    requests.map(({ page }) => page),
    [1, 2, 2],
  );
  await button(page, "Try again").click();
  await button(page, "French for the road").waitFor();
  await button(page, "Try again").waitFor({ state: "detached" });
});

/** Waits until no more of the history has been requested for a second. */
const historyIsLoaded = () =>
  eventually(async () => {
    const before = await app.server("/test/calls?path=/v1/user/history");
    await pause(1000);
    assert.deepEqual(await app.server("/test/calls?path=/v1/user/history"), before);
  });

test("once the drawer has closed, a turn loads the start of the history alone", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  const onlyFirstPageIsRequested = async () => {
    const requests = await app.sentBodies<{ page: number }>("/v1/user/history");
    assert.deepEqual(new Set(requests.map(({ page }) => page)), new Set([1]));
  };
  await button(page, "Open menu").click();
  await button(page, "French for the road").waitFor();
  await button(page, "Close drawer").click();
  await button(page, "Close drawer").waitFor({ state: "detached" });
  await historyIsLoaded();
  await app.server("/test/calls/forget", {});
  await ask(page, "Echo: a new chat");
  await page.getByText("a new chat", { exact: true }).waitFor();
  await eventually(onlyFirstPageIsRequested);
  await page.waitForTimeout(1500);
  await onlyFirstPageIsRequested();
  await button(page, "Open menu").click();
  await button(page, "Echo: a new chat").waitFor();
});

test("a drawer that closes over the list of all chats leaves what was loaded there", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await page.setViewportSize({ width: 360, height: 640 });
  await button(page, "Open menu").click();
  await button(page, "Search chats").click();
  await page.getByRole("searchbox", { name: "Search" }).waitFor();
  await page.mouse.move(180, 400);
  await eventually(async () => {
    await page.mouse.wheel(0, 3000);
    assert.ok(
      await button(page, /^French for the road/)
        .last()
        .isVisible(),
    );
  });
  await drag(page, [3, 300], [300, 300]);
  await button(page, "Close drawer").waitFor();
  await historyIsLoaded();
  await app.server("/test/calls/forget", {});
  await button(page, "Close drawer").click();
  await page.waitForTimeout(1000);
  assert.deepEqual(await app.server("/test/calls?path=/v1/user/history"), []);
});

test("a chat that the server doesn't know yet can only be deleted, which shows no notice", async () => {
  const page = await app.open();
  await signIn(page);
  await page.context().setOffline(true);
  await ask(page, "Tell me about tides");
  await button(page, "Try again").waitFor();
  await button(page, "Chat options").click();
  const options = menuRows(page);
  await options.first().waitFor();
  assert.deepEqual(
    (await options.allTextContents()).map((text) => text.replace(/^Usage.*/, "Usage")),
    ["Usage", "Delete"],
  );
  await options.last().click();
  const question = page.getByRole("alertdialog");
  await question.getByRole("button", { name: "Delete" }).click();
  await page.getByText("Tell me about tides").waitFor({ state: "detached" });
  await question.waitFor({ state: "detached" });
  await page.waitForTimeout(500);
  assert.equal(await question.count(), 0);
});

test("changes whose response is lost are made, and no notice says otherwise", async () => {
  const page = await app.open();
  await signIn(page);
  const loseNext = (path: string) => app.server("/test/next", { path, isResponseLost: true });
  await button(page, "Open menu").click();

  await loseNext("/v1/user/folders/pin-chat");
  await hold(page, "Why the sky is blue");
  await choose(page, "Pin");
  const topmost = button(page, /^(Why the sky is blue|Three days in Lisbon)$/).first();
  await topmost.and(button(page, "Why the sky is blue")).waitFor();
  await loseNext("/v1/user/folders/update-folder-tree");
  await hold(page, "Running in the morning");
  await choose(page, "Rename");
  await page.getByRole("textbox", { name: "Rename chat" }).fill("Running");
  await choose(page, "Rename");
  await loseNext("/v1/user/folders/create-folder");
  await hold(page, "Running");
  await choose(page, "Move to folder");
  await choose(page, "New folder…");
  await page.getByRole("textbox", { name: "New folder" }).fill("Sport");
  await choose(page, "Create");
  await button(page, "Folders").click();
  await button(page, /^Sport 1/).click();
  await button(page, "Running").waitFor();

  await loseNext("/v1/user/folders/delete-folder-tree");
  await hold(page, /^Sport/);
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await button(page, /^Sport/).waitFor({ state: "detached" });
  await button(page, "Back").click();
  await button(page, "Open menu").click();
  await loseNext("/v1/user/history/sky");
  await hold(page, "Why the sky is blue");
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await button(page, /^(Running|Why the sky is blue)$/)
    .first()
    .waitFor({ state: "detached" });
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await page.waitForTimeout(1000);
  assert.equal(await page.getByRole("alertdialog").count(), 0);
});
