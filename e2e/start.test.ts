import assert from "node:assert/strict";
import { test } from "node:test";

import type { Page } from "playwright-core";

import {
  ask,
  button,
  choose,
  confirm,
  DEMO,
  holdBack,
  logIn,
  promptField,
  signIn,
  useApp,
  waitForValue,
} from "./support/app.ts";

const app = useApp();
const MIRA = { email: "mira@zephal.test", password: DEMO.password };

test("a new user signs up, confirms the address and later starts without the server", async () => {
  const page = await app.open();
  await button(page, "Sign up").click();
  await page.getByLabel("Name", { exact: true }).fill("Nora Vance");
  await page.getByLabel("Email", { exact: true }).fill(DEMO.email);
  await page.getByLabel("Password", { exact: true }).fill("a long password");
  await button(page, "Create account").click();
  await page.getByText("The email address is already in use").waitFor();
  assert.equal(await page.getByLabel("Password", { exact: true }).inputValue(), "a long password");

  await page.getByLabel("Email", { exact: true }).fill("nora@zephal.test");
  await button(page, "Create account").click();
  await page.getByText("We sent a verification link to").waitFor();
  await button(page, "I've verified my email").click();
  await page.getByText("Your email isn't verified yet.").waitFor();

  await confirmAddress(page);
  await button(page, "Let's go").click();
  await page.waitForFunction(() => document.activeElement?.getAttribute("placeholder") === "Ask anything");

  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith("query-cache")));
  await page.route("http://localhost:8787/**", (route) => route.abort());
  await page.reload();
  await promptField(page).waitFor();
  await button(page, "Account settings, signed in as Nora Vance").waitFor();
});

async function confirmAddress(page: Page) {
  const mail = await page.context().newPage();
  await mail.goto("http://localhost:8787/mails");
  await mail.getByRole("link", { name: "Confirm your e-mail address" }).first().click();
  await mail.getByRole("link", { name: "Confirm your e-mail address" }).click();
  await mail.getByText("is confirmed").waitFor();
  await mail.close();
  await button(page, "I've verified my email").click();
}

test("a sign-up that the connection cuts short is finished by the next one, or after a restart by logging in", async () => {
  const page = await app.open();
  const signUp = async (email: string, cutAt: string) => {
    await page.route(cutAt, (route) => route.abort(), { times: 1 });
    await button(page, "Sign up").click();
    await page.getByLabel("Name", { exact: true }).fill("Iris Bell");
    await page.getByLabel("Email", { exact: true }).fill(email);
    await page.getByLabel("Password", { exact: true }).fill("a long password");
    await button(page, "Create account").click();
    await page.getByText(/Connection lost|network error/).waitFor();
  };
  await signUp("iris@zephal.test", "**/initFirebaseUser?*");
  await button(page, "Create account").click();
  await page.getByText("We sent a verification link to").waitFor();
  await button(page, "Use a different account").click();

  // The connection breaks before the name is stored.
  await signUp("iris.bell@zephal.test", "**/accounts:update?*");
  await page.reload();
  await logIn(page, { email: "iris.bell@zephal.test", password: "a long password" });
  await button(page, "Send verification email").click();
  await page.getByText("We sent a verification link to").waitFor();
  await confirmAddress(page);
  await button(page, "Let's go").click();
  await button(page, "Account settings, signed in as Iris Bell").waitFor();
});

test("a password changed elsewhere ends the session, keeps what was unsent, and deletes no account", async () => {
  const page = await app.open();
  await signIn(page, MIRA);
  const signInCall = (name: string, body: object) =>
    app.server(`/identitytoolkit.googleapis.com/v1/accounts:${name}`, body);
  let { password } = MIRA;
  const changePassword = async (next: string) => {
    const { idToken } = (await signInCall("signInWithPassword", { email: MIRA.email, password })) as {
      idToken: string;
    };
    await signInCall("update", { idToken, password: next });
    password = next;
  };
  const signInAgain = async () => {
    await page.getByText("Your session has expired.").waitFor();
    await logIn(page, { email: MIRA.email, password });
    await promptField(page).waitFor();
  };

  await changePassword("another password");
  await ask(page, "Where do tides come from?");
  await signInAgain();
  await waitForValue(promptField(page), "Where do tides come from?");

  await button(page, /^Account settings/).click();
  await page.getByText(MIRA.email).click();
  await page.getByText("Delete account").click();
  await page.getByRole("radio", { name: "There are bugs" }).click();
  await button(page, "Continue").click();
  await page.getByLabel("Tell us more").fill("It ate my homework");
  await button(page, "Proceed").click();
  await page.getByLabel("Type “DELETE” to proceed").fill("DELETE");
  await changePassword("a third password");
  await page.getByRole("dialog").getByRole("button", { name: "Delete account" }).click();
  await signInAgain();
});

test("a returning user is in at once, even if the sign-in service is down, unless it has disabled the account", async () => {
  const page = await app.open();
  await signIn(page);
  await promptField(page).fill("Half a thought");
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith("query-cache")));
  const signInCalls = /googleapis\.com/;

  for (const response of [undefined, { status: 503, body: "" }]) {
    await page.route(signInCalls, (route) => (response ? route.fulfill(response) : undefined));
    await page.reload();
    // Firebase gives up after 30 seconds, which the app must not wait for.
    await promptField(page).waitFor({ timeout: 25_000 });
    await waitForValue(promptField(page), "Half a thought");
    await page.waitForTimeout(500);
    assert.ok(await promptField(page).isVisible(), "a refusal doesn't sign the user out");
    await page.unroute(signInCalls);
  }

  const body = JSON.stringify({ error: { code: 400, message: "USER_DISABLED" } });
  await page.route(signInCalls, (route) => route.fulfill({ status: 400, contentType: "application/json", body }));
  await page.reload();
  await button(page, "Log in").waitFor();
});

test("other tabs follow a change of user, also after sleeping, and leave the new one's draft alone", async () => {
  const page = await app.open();
  await signIn(page);
  await promptField(page).fill("Ada's secret");
  const sleeping = await page.context().newCDPSession(page);
  await sleeping.send("Page.setWebLifecycleState", { state: "frozen" });

  const awake = await page.context().newPage();
  await awake.goto("/");
  await promptField(awake).waitFor();
  const other = await page.context().newPage();
  await other.goto("/");
  await button(other, /^Account settings/).click();
  await button(other, "Log out").click();
  await confirm(other, "Log out");
  await button(awake, "Log in").waitFor();
  assert.equal(await awake.getByText("Your session has expired.").count(), 0);
  await logIn(other, { email: "ben@zephal.test", password: DEMO.password });
  await button(other, "Account settings, signed in as Ben Okafor").waitFor();
  await promptField(other).fill("Ben's draft");

  await sleeping.send("Page.setWebLifecycleState", { state: "active" });
  await page.bringToFront();
  await button(page, "Account settings, signed in as Ben Okafor").waitFor();
  await page.getByText("Ada").waitFor({ state: "detached" });
  assert.doesNotMatch(await promptField(page).inputValue(), /Ada/);
  await other.reload();
  await waitForValue(promptField(other), "Ben's draft");
});

test("who logs out and closes the app at once is logged out, and leaves the next user nothing", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await signIn(page);
  await promptField(page).fill("Ada's secret");
  // The log-out waits for this change.
  await holdBack(page, "**/v1/user/history/capitals");
  await button(page, "Chat options").click();
  await choose(page, "Delete");
  await confirm(page, "Delete");
  await button(page, /^Account settings/).click();
  await button(page, "Log out").click();
  await confirm(page, "Log out");
  await page.locator("[aria-busy=true]").waitFor();

  await page.route(/googleapis\.com/, (route) => route.abort());
  await page.reload();
  await button(page, "Log in").waitFor();
  assert.doesNotMatch(await page.evaluate(() => JSON.stringify(localStorage)), /Ada|demo@/);
});

test("the sign-in sheet leaves the focus where it was put, and the welcome comes once, after the splash", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await button(page, "Log in").click();
  const password = page.getByLabel("Password", { exact: true });
  await password.focus();
  await password.pressSequentially(DEMO.password, { delay: 60 });
  assert.equal(await password.inputValue(), DEMO.password);
  await page.getByLabel("Email", { exact: true }).fill(DEMO.email);
  await button(page, "Continue").click();

  const welcome = button(page, "Let's go");
  await welcome.waitFor();
  await page.reload();
  await welcome.waitFor();
  assert.equal(await page.getByText("Z", { exact: true }).count(), 0, "the splash has gone");
  await welcome.click();
  await page.reload();
  await page.waitForFunction(() => document.activeElement?.getAttribute("placeholder") === "Ask anything");
  assert.equal(await welcome.count(), 0);
});

test("a first start says that the server is down and goes on when it is back", async () => {
  const page = await app.open();
  await page.route("**/v1/user/status", (route) => route.abort());
  await logIn(page);
  await page.getByText("Connection lost.").waitFor();
  await page.unroute("**/v1/user/status");
  await button(page, "Try again").click();
  await button(page, "Let's go").click();
  await promptField(page).waitFor();
});

test("the open chat is renamed and deleted from its header, and its user logs out", async () => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  await ask(page, "Hello");
  await button(page, "Chat options").click();
  await choose(page, "Rename");
  await page.getByRole("dialog").getByRole("textbox").fill("Tides and moons");
  await button(page, "Rename").click();
  await button(page, "Chat options").click();
  await page.getByRole("heading", { name: "Tides and moons" }).waitFor();
  await choose(page, "Delete");
  await page.getByText("“Tides and moons” will be deleted permanently.").waitFor();
  await button(page, "Delete").click();

  await button(page, /^Account settings/).click();
  await button(page, "Log out").click();
  await confirm(page, "Log out");
  await button(page, "Log in").click();
  await page.getByText("Welcome back").waitFor();
});

test("a stored copy that can't be drawn is dropped with the next try", async () => {
  const page = await app.open();
  await signIn(page);
  await page.waitForFunction(() => JSON.stringify(localStorage).includes("pinnedChatHistory"));
  await page.evaluate(() => {
    for (const [key, record] of Object.entries(localStorage)) {
      localStorage.setItem(key, record.replace('"pinnedChatHistory":[', '"pinnedChatHistory":[null,'));
    }
  });
  await page.goto("/");
  await page.getByText("Something went wrong").waitFor();
  await button(page, "Try again").click();
  await button(page, "Open menu").click();
  await button(page, "Three days in Lisbon").waitFor();
});
