/*
 * Runs two end-to-end checks on the app: an axe scan of fifteen screens in light and dark, and a
 * tour that drives menus, sheets and deletions by key presses alone. The scan keeps one page per
 * colour scheme and carries it through the screens in turn, so a step may rely on what the step
 * before left open. The tour watches where the focus is, since closing a menu or a sheet has to
 * give it back. Both tests open their own page from the one shared app.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { test } from "node:test";

import type { AxeResults } from "axe-core";
import type { Page } from "playwright-core";

import { ask, choose, eventually, promptField, signIn, useApp } from "./support/app.ts";

const app = useApp();
/**
 * The library is kept as source text, because it has to run inside the browser page and not in
 * Node. It is read once, when the module loads, and serves every scan.
 */
const AXE = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/** The serious accessibility faults of the open page, each with its elements. */
async function accessibilityFaults(page: Page): Promise<string[]> {
  // This defines the global axe that the next call uses. It is repeated for each scan, because a
  // reload or a visit to another address throws the page's globals away.
  await page.evaluate(AXE);
  const { violations } = await page.evaluate<AxeResults>(
    // This rule takes an account's initials and a model's badges for the text of their button.
    "axe.run({ rules: { 'label-content-name-mismatch': { enabled: false } } })",
  );
  // Faults with a lower impact are dropped. Each remaining rule becomes one string, its id
  // followed by the HTML of its elements, one per line and cut at 160 characters so that a failure
  // stays readable.
  return violations
    .filter(({ impact }) => impact === "serious" || impact === "critical")
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join("\n")}`);
}

/**
 * A name given as a string matches any button whose name contains it, whatever the case, so
 * several may fit. The first one is taken, because Playwright refuses to act on a locator with
 * more than one match.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).first();

/** Opened in this order, each from the one before. */
const SCREENS: { name: string; open: (page: Page) => Promise<unknown> }[] = [
  { name: "sign-in", open: (page) => button(page, "Log in").waitFor() },
  {
    name: "sign-in sheet",
    // The exact label keeps out other controls whose longer label merely contains the word.
    open: async (page) => {
      await button(page, "Log in").click();
      await page.getByLabel("Password", { exact: true }).waitFor();
    },
  },
  {
    name: "new chat",
    // Reloading drops the sheet that the step before opened, so signing in starts from a fresh
    // page.
    open: async (page) => {
      await page.reload();
      await signIn(page);
    },
  },
  {
    name: "attachment menu",
    open: async (page) => {
      await button(page, "Add to chat").click();
      await button(page, "Photos").waitFor();
    },
  },
  {
    name: "drawer",
    // Escape goes to the attachment menu, which is still open from the step before.
    open: async (page) => {
      await page.keyboard.press("Escape");
      await page.goto("/");
      await button(page, "Open menu").click();
      await button(page, "Three days in Lisbon").waitFor();
    },
  },
  {
    name: "menu of a chat",
    // The chat is pressed in the drawer that the step before left open, so this entry can't be
    // moved or run alone.
    open: async (page) => {
      await button(page, "Three days in Lisbon").click({ button: "right" });
      await button(page, "Rename").waitFor();
    },
  },
  {
    name: "chats",
    open: async (page) => {
      await page.goto("/chats");
      await button(page, "Debounce a search field").waitFor();
    },
  },
  {
    name: "saved chat with code",
    open: async (page) => {
      await button(page, "Debounce a search field").click();
      await page.getByRole("button", { name: /^Copy/ }).first().waitFor();
    },
  },
  {
    name: "settings",
    open: async (page) => {
      await page.goto("/settings");
      await page.getByText("Plan usage limits").waitFor();
    },
  },
  {
    name: "profile",
    // There is no address to visit here: the account's row is on the settings page that is already
    // open.
    open: async (page) => {
      await page.getByText("demo@zephal.test").first().click();
      await page.getByText("Delete account").waitFor();
    },
  },
  {
    name: "response language",
    open: async (page) => {
      await page.goto("/response-language");
      await page.getByRole("radio", { name: /^Spanish/ }).waitFor();
    },
  },
  {
    name: "models",
    open: async (page) => {
      await page.goto("/model-picker");
      await button(page, /^Use /).waitFor();
    },
  },
  {
    name: "projects",
    open: async (page) => {
      await page.goto("/projects");
      await button(page, /Corner bakery/).waitFor();
    },
  },
  {
    name: "results and an advertisement",
    open: async (page) => {
      await page.goto("/");
      await ask(page, "I need a backpack");
      await page.getByText("Sponsored").waitFor();
    },
  },
  {
    name: "craft",
    // The wait ends when the frame element is visible. It doesn't wait for what the craft draws
    // inside.
    open: async (page) => {
      await page.goto("/?chatId=breathing");
      await button(page, /Web page/).click();
      await page.locator("iframe").waitFor();
    },
  },
];

for (const scheme of ["light", "dark"] as const) {
  test(`the ${scheme} screens are accessible`, async () => {
    const page = await app.open({ scheme });
    // The screen's name is passed as the assertion's message, so a failure tells which step of the
    // chain it belongs to.
    for (const { name, open } of SCREENS) {
      await open(page);
      // A screen that is still fading in has too little contrast.
      await eventually(async () => assert.deepEqual(await accessibilityFaults(page), [], name));
    }
  });
}

/** The controls that open a menu or sheet, each with the key that does it. */
const OPENERS: { name: string | RegExp; key: string }[] = [
  { name: "search the web", key: "Enter" },
  { name: "search the web", key: "ContextMenu" },
  { name: /^\d sources$/, key: "Enter" },
  { name: /see what this answer cost$/, key: "Enter" },
  { name: "Rate response", key: "Enter" },
  { name: "Chat options", key: "Enter" },
];

test("the keyboard alone does all that a finger does, and comes back to where it was", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  // Focus is set on the button directly and the key goes to whatever then has it, so no pointer
  // event is involved.
  const press = async (name: string | RegExp, key = "Enter") => {
    await button(page, name).focus();
    await page.keyboard.press(key);
  };
  // A locator is looked up anew at each use. Combined with another through "and", it waits until
  // that very element has the focus.
  const focused = page.locator(":focus");
  // Waiting until the question is gone keeps the next key press from landing in it.
  const confirm = async () => {
    const question = page.getByRole("alertdialog");
    await question.getByRole("button", { name: "Delete" }).press("Enter");
    await question.waitFor({ state: "detached" });
  };

  await promptField(page).focus();
  await page.keyboard.type("search the web");
  // The buttons that the focus only passes are not where it comes back to.
  for (let passed = 0; passed < 3; passed++) await page.keyboard.press("Shift+Tab");
  // The pace is set before the prompt is sent and changed after the thinking status has been seen.
  // Changed earlier, the answer could be done before that status is looked for.
  await app.server("/test/pace", { times: 0 });
  await press("Send message");
  await page.getByRole("status").getByText("Zephal is thinking").waitFor();
  await app.server("/test/pace", { times: 4 });
  await page.getByRole("status").getByText("Answer crafted").waitFor();
  // The send button was focused last, yet the focus has to be in the prompt field again.
  await promptField(page).and(focused).waitFor();

  // Waiting for the focus to return is the check itself, and also makes sure that the dialog has
  // let go before the next opener is pressed.
  for (const { name, key } of OPENERS) {
    await press(name, key);
    await page.getByRole("dialog").waitFor();
    await page.keyboard.press("Escape");
    await button(page, name).and(focused).waitFor();
  }

  await press("Open menu");
  await press("Three days in Lisbon", "ContextMenu");
  await press("Move to folder");
  await page.getByRole("dialog").getByRole("button").and(focused).waitFor();
  await page.keyboard.press("Escape");
  // The same chat's menu is opened again next, so the dialog must be gone first.
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await press("Three days in Lisbon", "ContextMenu");
  await choose(page, "Delete");
  await confirm();
  await button(page, "Three days in Lisbon").waitFor({ state: "detached" });
  // The button that had opened the menu was deleted with its chat. When the focus is lost, nothing
  // matches :focus, so this wait demands that some visible element has taken it over.
  await focused.waitFor();

  await press("Vault");
  await press(/^Lease agreement/, "ContextMenu");
  // The context menu key turns the row into a checkbox, and the focus has to survive that change
  // of role.
  await page
    .getByRole("checkbox", { name: /^Lease agreement/ })
    .and(focused)
    .waitFor();
  await press("Delete");
  await confirm();
  await button(page, /^Lease agreement/).waitFor({ state: "detached" });
  await focused.waitFor();
});
