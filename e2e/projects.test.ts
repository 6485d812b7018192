/*
 * Drives the pages for projects through Playwright as one or two signed-in users, and checks what
 * they show and what the server has received. Each test opens its own pages, signs in and then
 * works by visible names, waiting for a text, button or heading to appear or vanish before it goes
 * on. Failures, delays and lost responses are ordered from the server through /test/next, or
 * requests are held in the browser, and this has to be done before the step that sends the
 * request. The tests can't build on each other's data: two of them accept the same single
 * invitation to Reading circle.
 */
import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import {
  button,
  choose,
  confirm,
  eventually,
  hold,
  holdBack,
  menuRows,
  promptField,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";

const app = useApp();

const BEN = { email: "ben@zephal.test", password: "zephal-demo" };

/** Two taps so close that the first has changed nothing on screen yet. */
const tapTwice = (page: Page, name: string) =>
  button(page, name).evaluate((target: HTMLElement) => [1, 2].forEach(() => target.click()));
/**
 * Looks inside the open dialog alone, so that a button of the same name on the page beneath isn't
 * taken. For a pattern, exact has no effect.
 */
const option = (page: Page, name: string | RegExp) =>
  page.getByRole("dialog").getByRole("button", { name, exact: true });
const fill = (page: Page, label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text);

async function openProjects(page: Page): Promise<void> {
  await button(page, "Open menu").click();
  await button(page, "Projects").click();
  await button(page, /^New project/).waitFor();
}

test("a project is made, found, edited, copied and archived", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  await openProjects(page);

  await button(page, "New project").click();
  await button(page, "Create").click();
  await page.getByText("Name is required").waitFor();
  await fill(page, "Project name", "  Boat house ");
  await fill(page, "What are you trying to achieve?", "Oars");
  await button(page, "Use 🚀 as the project icon").click();
  await tapTwice(page, "Create");
  await page.getByRole("heading", { name: "🚀 Boat house" }).waitFor();
  await page.getByText("No chats in this project yet.").waitFor();
  // The heading is there, so the first tap's request has been answered. A second request from the
  // other tap would make this 2.
  assert.equal((await app.sentBodies("/v1/projects/create")).length, 1);

  // The form is closed while it is being saved. When that fails, the text is still there.
  await app.server("/test/next", { path: "/v1/projects/update", status: 500 });
  // Held until save() is called, so the error is certain to come when the form is already gone.
  // Without this it could arrive before Escape and find the form open.
  const save = await holdBack(page, "**/v1/projects/update");
  await button(page, "Edit").click();
  await fill(page, "Custom instructions", "Think of the tide");
  await button(page, "Save").click();
  await page.keyboard.press("Escape");
  await button(page, "Save").waitFor({ state: "detached" });
  save();
  await page.getByText("Couldn't save this project").waitFor();
  await confirm(page, "OK");
  await button(page, "Edit").click();
  // Nothing is typed again: the instructions come from what the failed save has left in the form.
  // The ordered error is used up, so this time the server accepts them.
  await button(page, "Save").click();
  await button(page, "Custom instructions").getByText("Think of the tide").waitFor();
  await button(page, "Project options").click();
  await option(page, "Make a copy").click();
  await page.getByRole("heading", { name: "🚀 Copy of Boat house" }).waitFor();
  // Once from the copy to the project it was made from, and once more to the list.
  await page.goBack();
  await page.goBack();

  await page.getByRole("searchbox", { name: "Search projects" }).fill(" boat ");
  // Waits until the search has taken effect. The blanks around "boat" must not matter, or the
  // project and its copy would vanish too.
  await button(page, /Corner bakery/).waitFor({ state: "detached" });
  await hold(page, /Copy of Boat house/);
  await choose(page, "Archive");
  await confirm(page, "Archive");
  await button(page, /Copy of Boat house Archived/).waitFor();
  await page.getByRole("searchbox", { name: "Search projects" }).fill("submarine");
  await page.getByText("No projects match your search.").waitFor();
});

test("two users share a project, and each sees what the other has changed", async () => {
  const [ada, ben] = [await app.open(), await app.open({ scheme: "dark" })];
  await signIn(ada);
  await signIn(ben, BEN);
  await Promise.all([openProjects(ada), openProjects(ben)]);

  await button(ada, "1 project invitation").click();
  await button(ada, "Join").click();
  await ada.getByRole("heading", { name: "📚 Reading circle" }).waitFor();
  await button(ada, "Edit").waitFor();

  await button(ben, /Reading circle/).click();
  await button(ben, "2 people").click();
  await button(ben, /^Ada Quill demo@zephal.test Can edit/).click();
  await choose(ben, "View only");
  await button(ben, /Ada Quill .* Can view/).waitFor();

  // Ada's phone still shows the edit button. The server refuses the change.
  await button(ada, "Edit").click();
  await fill(ada, "Project name", "Ada's circle");
  await button(ada, "Save").click();
  await ada.getByText("Couldn't save this project").waitFor();
  await confirm(ada, "OK");
  // Once the form is closed the edit button is gone too, so the refusal has made the app learn of
  // the new role.
  await button(ada, "Cancel").click();
  await button(ada, "Edit").waitFor({ state: "detached" });
  await ada.goBack();

  await ben.goBack();
  await button(ben, "Edit").click();
  await fill(ben, "Project name", "Night readers");
  await button(ben, "Save").click();
  await ben.getByRole("heading", { name: "📚 Night readers" }).waitFor();
  await button(ada, /Reading circle/).click();
  await ada.getByRole("heading", { name: "📚 Night readers" }).waitFor();
  await button(ada, "2 people").click();
  await ada.getByText("Ben Okafor").waitFor();
  await ada.goBack();

  await button(ben, "2 people").click();
  await button(ben, /Ada Quill/).click();
  await choose(ben, "Remove");
  await ben.getByText("Ada Quill will lose access to this project.").waitFor();
  await confirm(ben, "Remove");
  await button(ben, /Ada Quill/).waitFor({ state: "detached" });
  // Ada's screen is from before she was removed. The list of people fails first, and on the way
  // back the project itself, whose heading falls back to "Project" and whose options disappear.
  await button(ada, "2 people").click();
  await ada.getByText("This couldn't be found. It may have been deleted.").waitFor();
  await ada.goBack();
  await ada.getByText("Unable to load this project.").waitFor();
  await ada.getByRole("heading", { name: "Project", exact: true }).waitFor();
  await button(ada, "Project options").waitFor({ state: "detached" });
  await ada.goBack();
  // This row shows that the list is there. Without waiting for it, the missing Night readers could
  // just mean that nothing has loaded yet.
  await button(ada, /Corner bakery/).waitFor();
  await button(ada, /Night readers/).waitFor({ state: "detached" });
});

test("a project's chat offers what its owner, the user's role and the project allow", async () => {
  const [ada, ben] = [await app.open(), await app.open({ scheme: "dark" })];
  await signIn(ada);
  await signIn(ben, BEN);
  await Promise.all([openProjects(ada), openProjects(ben)]);
  // Reads the rows of the chat's menu. Usage is in the menu in all cases tested here, so it tells
  // when the rows are there and when they are gone. Anything after the word in that row is cut
  // off.
  const optionsOf = async (page: Page) => {
    // Chats lie above each other and the lower ones may stay in the page, so the last button
    // belongs to the chat on top.
    await button(page, "Chat options").last().click();
    await option(page, /^Usage/).waitFor();
    const options = await menuRows(page).allTextContents();
    await page.keyboard.press("Escape");
    await option(page, /^Usage/).waitFor({ state: "detached" });
    return options.map((text) => text.replace(/^Usage.*/, "Usage"));
  };

  await button(ada, /Corner bakery/).click();
  await ada.getByRole("tab", { name: /^Shared/ }).click();
  await button(ada, /^Flour prices/).click();
  const copy = button(ada, "Continue in a copy");
  await copy.waitFor();
  await promptField(ada).last().waitFor({ state: "hidden" });
  // The chat is Ben's, and Ada may just read it. In her own copy below she gets Rename, Share and
  // Delete as well.
  assert.deepEqual(await optionsOf(ada), ["Usage"]);
  await copy.click();
  await copy.waitFor({ state: "detached" });
  await promptField(ada).last().fill("echo: and per kilo?");
  await button(ada, "Send message").last().click();
  // The prompt reads "echo: and per kilo?", so with exact it doesn't match, and this waits for the
  // answer.
  await ada.getByText("and per kilo?", { exact: true }).waitFor();
  assert.deepEqual(await optionsOf(ada), ["Rename", "Share", "Usage", "Delete"]);

  // Ben's phone still shows the composer, until the server refuses the prompt.
  await button(ben, /Corner bakery/).click();
  await button(ben, /^Flour prices/).click();
  await promptField(ben).last().fill("And rye?");
  await ada.goBack();
  await button(ada, "Project options").click();
  await option(ada, "Archive").click();
  await confirm(ada, "Archive");
  await ada.getByText(/^This project is archived/).waitFor();
  await button(ben, "Send message").last().click();
  await ben
    .getByText(/^This project is archived/)
    .last()
    .waitFor();
  await promptField(ben).last().waitFor({ state: "hidden" });
  // Ben owns the chat, but in an archived project he can neither rename nor delete it.
  assert.deepEqual(await optionsOf(ben), ["Share", "Usage"]);
});

test("the form for a project's details shows what another user has changed, and keeps what was typed already", async () => {
  const [ada, ben] = [await app.open(), await app.open()];
  await signIn(ada);
  await signIn(ben, BEN);
  await Promise.all([openProjects(ada), openProjects(ben)]);
  await Promise.all([button(ada, /Corner bakery/).click(), button(ben, /Corner bakery/).click()]);
  await button(ada, "Edit").click();
  await fill(ada, "Project name", "Never saved");
  // Leaves the form without saving. Unlike the text of a failed save, this one must not return
  // when the form is opened again.
  await ada.keyboard.press("Escape");
  await button(ada, "Save").waitFor({ state: "detached" });

  await button(ben, "Edit").click();
  await fill(ben, "Project name", "Corner bakery, harbour");
  await ben.getByRole("textbox", { name: "Custom instructions" }).fill("Only rye.");
  await button(ben, "Save").click();
  await ben.getByRole("heading", { name: /Corner bakery, harbour/ }).waitFor();

  // Keeps Ben's changes from Ada while her form opens, so it starts with the old details. She
  // fills in one field, and load() then lets the new details in around it.
  const load = await holdBack(ada, "**/v2/projects/bakery");
  await button(ada, "Edit").click();
  assert.notEqual(await ada.getByLabel("Project name").inputValue(), "Never saved");
  await fill(ada, "What are you trying to achieve?", "Bread for the ferry");
  load();
  const instructions = ada.getByRole("textbox", { name: "Custom instructions" });
  // The untouched field must take Ben's text. Filling it before that arrives would make it Ada's
  // own, and the update would no longer be tested.
  await waitForValue(instructions, "Only rye.");
  await instructions.fill("Only rye. Weigh in grams.");
  await button(ada, "Save").click();
  // Ada's save must carry both sides: Ben's name for the project, his instructions with her
  // addition, and her own goal.
  await ada.getByRole("heading", { name: /Corner bakery, harbour/ }).waitFor();
  await button(ada, "Custom instructions").getByText("Only rye. Weigh in grams.").waitFor();
  await ada.getByText("Bread for the ferry").waitFor();
});

test("a chat becomes a project, which is published and taken back", async () => {
  const page = await app.open();
  await signIn(page);
  await page.goto("/?chatId=lisbon");
  await button(page, "Chat options").click();
  await option(page, "Save as project").click();
  await button(page, "Create").click();
  await page.getByRole("heading", { name: /Three days in Lisbon/ }).waitFor();
  // A new chat is beneath the project, and the old one is no longer among the pinned chats.
  await button(page, /back/i).click();
  await promptField(page).waitFor();
  await button(page, "Open menu").click();
  // Another chat in the menu shows that the lists have loaded, without which the absence below
  // would prove nothing.
  await button(page, "A small search engine").waitFor();
  await button(page, "Three days in Lisbon").waitFor({ state: "detached" });

  await page.goto("/?chatId=sky");
  await button(page, "Chat options").click();
  await option(page, "Save as project").click();
  await page.getByText(/^Everything about why the sky is blue/).waitFor();
  await button(page, "Create").click();
  await page.getByRole("heading", { name: "📁 Why the sky is blue" }).waitFor();

  await button(page, /^Why the sky is blue/).click();
  await page.getByText("Why is the sky blue and the sunset red?").waitFor();
  await page.goBack();

  await button(page, "Project options").click();
  await option(page, "Share project").click();
  const publish = page.getByRole("switch", { name: "Publish to the web" });
  await publish.click();
  await page.getByText("Share the chats too?").waitFor();
  await confirm(page, "Cancel");
  // Canceling the question must leave the switch off, so that the next click asks again.
  await page.getByRole("switch", { name: "Publish to the web", checked: false }).waitFor();
  await publish.click();
  await confirm(page, "Keep them private");
  await page.getByText(/^Link copied\.\s.*\/chat\/projects\//).waitFor();
  await confirm(page, "OK");
  await page.getByRole("switch", { name: "Allow copies" }).click();
  await page.getByRole("switch", { name: "Allow copies", checked: true }).waitFor();
  await publish.click();
  await page.getByRole("switch", { name: "Allow copies" }).waitFor({ state: "detached" });
  const [publishing] = await app.sentBodies<{ includeChats?: boolean }>("/v1/projects/sharing/public");
  assert.equal(publishing?.includeChats, false);
});

test("a project's chats are begun, renamed, shared, taken back and deleted", async () => {
  const page = await app.open();
  await signIn(page);
  // This draft belongs to the chat outside the project. The chat begun in the project must start
  // empty, and the draft must still be there at the end of the test.
  await promptField(page).fill("A draft at home");
  await openProjects(page);
  await button(page, /Corner bakery/).click();
  await button(page, "New chat in project").click();
  const prompt = promptField(page);
  await waitForValue(prompt, "");
  await prompt.fill("How much salt?");
  await button(page, "Send message").click();
  await button(page, "Chat options").waitFor();
  await button(page, "Copy message").waitFor();
  const [turn] = await app.sentBodies("/v2/thread/unified");
  assert.match(JSON.stringify(turn), /"projectId":"bakery"/);
  // Looks for the draft in everything the page has stored. It asks again until the answer is the
  // expected one, as storing and removing may take a moment.
  const isDraftKept = (expected: boolean) =>
    page.waitForFunction((kept) => JSON.stringify(localStorage).includes("And butter") === kept, expected);
  await prompt.fill("And butter");
  await isDraftKept(true);
  await page.goBack();

  await hold(page, /^How much salt/);
  await choose(page, "Rename");
  await page.getByRole("textbox", { name: "Rename chat" }).fill("Salt");
  await choose(page, "Rename");
  await hold(page, /^Salt/);
  await choose(page, "Share with the project");
  await page.getByRole("tab", { name: "Shared 3" }).waitFor();
  // A second without an answer leaves time for the check below, which doesn't wait. The tab for
  // the user's own chats must keep its count of 3 meanwhile.
  await app.server("/test/next", { path: "/v2/projects/history/*", delay: 1000 });
  await page.getByRole("tab", { name: "Shared 3" }).click();
  assert.equal(await page.getByRole("tab", { name: "Chats 3" }).count(), 1, "while the shared chats load");
  await button(page, /^Salt/).waitFor();
  await page.getByRole("tab", { name: "Chats 3" }).click();
  await hold(page, /^Salt/);
  await choose(page, "Remove from project");
  await page.getByRole("tab", { name: "Shared 2" }).waitFor();
  await hold(page, /^Salt/);
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await page.getByRole("tab", { name: "Chats 2" }).waitFor();
  // Deleting the chat must also remove the draft "And butter" that was left in it.
  await isDraftKept(false);

  await page.getByRole("tab", { name: "Shared 2" }).click();
  await hold(page, /^Flour prices/);
  await choose(page, "Continue in a copy");
  await page.getByText("Compare the two flour offers for a year").waitFor();
  await page.goBack();
  await button(page, "Project options").click();
  await option(page, "Delete all chats").click();
  await confirm(page, "Delete");
  await page.getByRole("tab", { name: "Chats 0" }).click();
  await page.getByText("No chats in this project yet.").waitFor();

  // A link opens the project's chat above the one at home.
  await page.goto("/project/bakery/chat");
  await prompt.last().fill("How much flour, slow please");
  await button(page, "Send message").last().click();
  await button(page, "Chat options").waitFor();
  await button(page, /back/i).click();
  await button(page, "Chat options").waitFor({ state: "detached" });
  // The link has loaded the page anew, so this draft must have come from storage.
  await waitForValue(prompt, "A draft at home");
});

test("what can't be loaded says so, and can be tried again", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  // One row for each request that may fail: its path, the page that needs it, and a text that
  // appears once it has succeeded.
  const places = [
    { path: "/v2/projects/half-marathon", at: "/project/half-marathon", shown: /Half marathon/ },
    {
      path: "/v2/projects/history/half-marathon",
      at: "/project/half-marathon",
      shown: "No chats in this project yet.",
    },
    { path: "/v1/projects/members/list", at: "/project/half-marathon/members", shown: "demo@zephal.test" },
    { path: "/v1/projects/sharing/status", at: "/project/half-marathon/share", shown: "Publish to the web" },
    { path: "/v1/projects/invitations/list", at: "/project/invitations", shown: /Reading circle|No invitations/ },
  ];
  for (const { path, at, shown } of places) {
    // The stars let any server address stand before the path and a query after it.
    const address = `**${path}*`;
    // Answered in the browser, so the request fails however often the app repeats it, until the
    // route is taken away.
    await page.route(address, (route) => route.fulfill({ status: 500, json: {} }));
    await page.goto(at);
    await button(page, "Try again").waitFor();
    // Hidden screens may hold the same text, hence the filter. The check doesn't wait, so it comes
    // after the button for trying again.
    assert.equal(await page.getByText(shown).filter({ visible: true }).count(), 0, at);
    await page.unroute(address);
    await button(page, "Try again").click();
    await page.getByText(shown).filter({ visible: true }).first().waitFor();
  }
});

test("what is made though its response is lost opens, and is there once", async () => {
  const page = await app.open();
  await signIn(page);
  // The server does the work, but the app gets no answer. It has to find out by itself whether the
  // project was made.
  const loseNext = (path: string) => app.server("/test/next", { path, isResponseLost: true });

  await loseNext("/v1/projects/convert-chat");
  await page.goto("/?chatId=lisbon");
  await button(page, "Chat options").click();
  await option(page, "Save as project").click();
  await button(page, "Create").click();
  await page.getByRole("heading", { name: /Three days in Lisbon/ }).waitFor();

  // Without a suggestion the chat's title is the name, also once the chat has left the lists.
  await loseNext("/v1/projects/convert-chat");
  await app.server("/test/next", { path: "/v1/projects/generate-chat-conversion-metadata", status: 500 });
  // With the list failing as well, the app can't find the project that was just made. It reports
  // an error, and the second press of Create opens the project.
  await app.server("/test/next", { path: "/v2/projects", status: 500, times: 2 });
  await page.goto("/?chatId=sky");
  await button(page, "Chat options").click();
  await option(page, "Save as project").click();
  await fill(page, "What are you trying to achieve?", "Blue");
  await button(page, "Create").click();
  await confirm(page, "OK");
  await button(page, "Create").click();
  await page.getByRole("heading", { name: /Why the sky is blue/ }).waitFor();
  await button(page, /back/i).click();

  await openProjects(page);
  await button(page, "1 project invitation").click();
  await loseNext("/v1/projects/invitations/accept");
  await button(page, "Join").click();
  await page.getByRole("heading", { name: "📚 Reading circle" }).waitFor();
  await page.goBack();

  const create = async (name: string) => {
    await button(page, "New project").click();
    await fill(page, "Project name", name);
    await fill(page, "What are you trying to achieve?", "Oars");
    await button(page, "Create").click();
  };
  await loseNext("/v1/projects/create");
  await create("Boat house");
  await page.getByRole("heading", { name: /Boat house/ }).waitFor();
  await page.goBack();
  await button(page, /Boat house/).waitFor();
  assert.equal(await button(page, /Boat house/).count(), 1);

  // The list of projects fails too, so the app can't tell that the project was made until the next try.
  await loseNext("/v1/projects/create");
  await app.server("/test/next", { path: "/v2/projects", status: 500, times: 2 });
  await create("Light house");
  await page.getByRole("alertdialog").waitFor();
  await confirm(page, "OK");
  // The form is still filled in. This press must lead to the project made before rather than to
  // another one.
  await button(page, "Create").click();
  await page.getByRole("heading", { name: /Light house/ }).waitFor();
  await page.goBack();
  await button(page, /Light house/).waitFor();
  assert.equal(await button(page, /Light house/).count(), 1);

  // No project opens once the form is closed. After a restart, the form doesn't show details that were saved.
  const save = await holdBack(page, "**/v1/projects/create");
  await create("Slow house");
  await page.keyboard.press("Escape");
  await button(page, "Create").waitFor({ state: "detached" });
  save();
  await button(page, /Slow house/).waitFor();
  // The row above shows that the app knows of the project, so a heading would be there by now if
  // it had opened.
  assert.equal(await page.getByRole("heading", { name: /Slow house/ }).count(), 0);
  await app.server("/test/next", { path: "/v1/projects/create", delay: 1500 });
  await create("Cut house");
  // Leaving the page before the server has the request might cancel it, and there would be no
  // project to find.
  await eventually(async () => {
    const created = await app.sentBodies<{ name: string }>("/v1/projects/create");
    assert.equal(created.at(-1)?.name, "Cut house");
  });
  await page.goto("about:blank");
  // As long as the delay ordered above, so the project is made before the app starts again.
  await page.waitForTimeout(1500);
  await page.goto("/projects");
  await button(page, /Cut house/).waitFor();
  await button(page, "New project").click();
  assert.equal(await page.getByLabel("Project name").inputValue(), "");
});

test("a user who may no longer write keeps the text, and is told why", async () => {
  const [ada, ben] = [await app.open(), await app.open({ scheme: "dark" })];
  await signIn(ada);
  await signIn(ben, BEN);
  await Promise.all([openProjects(ada), openProjects(ben)]);
  await Promise.all([button(ada, /Corner bakery/).click(), button(ben, /Corner bakery/).click()]);

  // Ben stops sharing a chat that Ada has open.
  await ada.getByRole("tab", { name: /^Shared/ }).click();
  await button(ada, /^Flour prices/).click();
  await button(ada, "Continue in a copy").waitFor();
  await hold(ben, /^Flour prices/);
  await choose(ben, "Remove from project");
  await ben.getByRole("tab", { name: /^Shared 1/ }).waitFor();
  // Ada's page still offers the copy, but it is refused since the chat is no longer shared.
  await button(ada, "Continue in a copy").click();
  await ada.getByText("Couldn't copy this chat").waitFor();
  await confirm(ada, "OK");
  // Nothing marks the absence of the prompt field, so the test gives it a second to appear by
  // mistake.
  await ada.waitForTimeout(1000);
  assert.equal(await promptField(ada).last().isVisible(), false);

  await button(ben, /^Flour prices/).click();
  // Typed while Ben may still write. Ada takes that right away below, and the text must still be
  // shown to him afterwards.
  await promptField(ben).last().fill("And rye, per sack and per kilo?");
  await ada.goBack();
  await button(ada, "3 people").click();
  await app.server("/test/next", { path: "/v1/projects/members/invite", status: 500 });
  await ada.getByRole("textbox", { name: /email/i }).fill("eve@zephal.test");
  await button(ada, "Invite").click();
  await ada.getByText("Couldn't send this invitation").waitFor();
  await confirm(ada, "OK");
  await waitForValue(ada.getByRole("textbox", { name: /email/i }), "eve@zephal.test");
  await button(ada, /^Ben/).click();
  await choose(ada, "View only");
  await button(ada, /^Ben .* Can view/).waitFor();
  await ben.goBack();
  await button(ben, /^Flour prices/).click();
  await ben.getByText("View only").last().waitFor();
  await ben.getByText("And rye, per sack and per kilo?").last().waitFor();
});
