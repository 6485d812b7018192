// The main journeys through the app as phones run it. Each begins where the one before has ended.
import assert from "node:assert/strict";
import { execFile } from "node:child_process";
import { readdirSync } from "node:fs";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { promisify } from "node:util";

import { start } from "../../backend/server.ts";
import { DEMO, eventually } from "../support/app.ts";
import { PHONE_ENGINE, startPhone } from "./phone.ts";

const FOLDER = "dist/phone/_expo/static/js/android";
/**
 * Needs an exported bundle. Without a .js file in the folder, join gets undefined and throws when
 * this file is loaded.
 */
const bundle = join(
  FOLDER,
  readdirSync(FOLDER).find((name) => name.endsWith(".js"))!,
);
const BYTECODE = "dist/phone/bytecode.hbc";
/**
 * Compiling begins at load and runs beside the journeys. A run in the phone's engine waits for it
 * before the app starts; in Node the last test alone awaits it.
 */
const compiled = compile();

let server: Awaited<ReturnType<typeof start>>;
let phone: ReturnType<typeof startPhone>;

async function compile() {
  const compiler = process.platform === "darwin" ? "osx-bin" : "linux64-bin";
  const args = ["-emit-binary", "-O0", "-w", "-out", BYTECODE, bundle];
  await promisify(execFile)(`node_modules/hermes-compiler/hermesc/${compiler}/hermesc`, args);
}

/**
 * Replaces the shared phone with a new one. It must come after the old one has ended, as in
 * startApp({ stored: await phone.end() }), whose argument is worked out first and carries over
 * what the device has stored.
 */
async function startApp(more = {}) {
  if (PHONE_ENGINE) await compiled;
  phone = startPhone({ bundle: PHONE_ENGINE ? BYTECODE : bundle, server: server.url, ...more });
}

/** How many calls of a path the server has received. */
async function callsOf(path: string): Promise<number> {
  const response = await fetch(`${server.url}/test/calls?path=${path}`);
  return ((await response.json()) as unknown[]).length;
}

let hasFailed = false;
const journey = (name: string, walk: () => Promise<void>) =>
  test(name, async (context) => {
    if (hasFailed) return context.skip("the journey before it has failed");
    // Set before the walk and cleared after it, so an error thrown on the way leaves it true, and
    // the later journeys, which begin on the screen this one leaves, are skipped.
    hasFailed = true;
    await walk();
    hasFailed = false;
  });

before(async () => {
  // Port 0 lets the system pick a free one, so the server must run before the app can be given its
  // address.
  server = await start({ port: 0, craftPort: 0 });
  await startApp();
});
after(async () => {
  try {
    // Throws if the app has reported a problem that no journey has noticed. There is no phone if
    // the server or the app didn't start.
    await phone?.end();
  } finally {
    // Otherwise the tests would never end after a failure.
    await server?.stop();
  }
});

journey("signs in, and goes where a link has led meanwhile", async () => {
  await phone.press("Log in");
  // The link comes while the user is still logging in. The vault with its "Photo, File" is
  // expected once the login is complete, so the app has to remember the link until then.
  phone.open("zephal://vault");
  await phone.type("Email", DEMO.email);
  await phone.type("Password", DEMO.password);
  await phone.press("Continue");
  await phone.press("Let's go");
  await phone.see("Photo, File");
  phone.back();
});

journey("answers a prompt with a photo", async () => {
  await phone.press("Add to chat");
  await phone.press("Photos");
  await phone.see("Remove photo.jpg");
  await phone.type("Ask anything", "What is the capital of France?");
  await phone.press("Send message");
  await phone.see("Paris");
  await phone.see("see what this answer cost");
  await phone.see("Said: Answer crafted");
});

journey("offers chats after an @, and takes the word that follows", async () => {
  await phone.type("Ask anything", "Explain @");
  await phone.see("Reference a chat");
  phone.typeOn("Override");
  await phone.see("<Ask anything> Explain @Override");
  phone.typeOn(" in @");
  await phone.press("Reference Three days in Lisbon");
  await phone.see("<Ask anything> Explain @Override in");
  await phone.press("Remove Three days in Lisbon");
});

journey("opens the menus of prompts and chats without a long press", async () => {
  await phone.hold("What is the capital of France?");
  await phone.see("Edit");
  phone.back();
  await phone.press("Open menu");
  await phone.hold("Three days in Lisbon");
  await phone.see("Rename");
  phone.back();
  await phone.press("Close drawer");
});

journey("keeps half an answer when the system ends the app", async () => {
  await phone.type("Ask anything", "Tell me about tides, slow please");
  await phone.press("Send message");
  await phone.see("Here is how");
  await startApp({ stored: await phone.end() });
  await phone.press("Open menu");
  await phone.press("What is the capital of France");
  await phone.see("Here is how");
});

journey("uploads files again when the system ended the app meanwhile", async () => {
  const uploads = "/files/uploads/*/*";
  // Photos may have been uploaded before, so the later count is compared with the one from here.
  const callsBefore = await callsOf(uploads);
  // Ten minutes are far longer than the 60 seconds that see waits, so both uploads, the photo and
  // the PDF, are still under way when the app is ended.
  const slowUploads = { path: uploads, method: "PUT", times: 2, delay: 10 * 60_000 };
  await fetch(`${server.url}/test/next`, { method: "POST", body: JSON.stringify(slowUploads) });
  await phone.press("Add to chat");
  await phone.press("Photos");
  await phone.see("Remove photo.jpg");
  await phone.press("Add to chat");
  await phone.press("Files");
  await phone.see("Remove notes.pdf");
  await phone.type("Ask anything", "What is in these?");
  await phone.press("Send message");
  await phone.see("Thinking…");
  // Otherwise the next uploads would be the slow ones.
  await eventually(async () => assert.equal(await callsOf(uploads), callsBefore + 2));
  await startApp({ stored: await phone.end() });
  await phone.press("Open menu");
  await phone.press("What is the capital of France");
  await phone.see("Connection lost.");
  await phone.press("Edit");
  await phone.see("Remove notes.pdf");
  await phone.press("Send edited message");
  await phone.see("I have looked at");
});

journey("shows a project, and goes back from it", async () => {
  await phone.press("Open menu");
  await phone.press("Projects");
  await phone.press("Corner bakery");
  await phone.see("Custom instructions");
  phone.back();
  await phone.see("New project");
});

journey("closes a dialog for a link of another app", async () => {
  await phone.press("New project");
  await phone.see("Cancel");
  phone.open("zephal://vault");
  await phone.see("Photo, File");
  phone.back();
  await phone.see("Corner bakery");
});

journey("goes back from a link through the settings to the selected files", async () => {
  phone.open("zephal://vault");
  await phone.hold("Hills at dusk.png");
  await phone.see("1 selected");
  // Opens a second screen above the vault. Back and Close leave the settings again, and the
  // selection must have lasted beneath them.
  phone.open("zephal://profile");
  await phone.see("Delete account");
  phone.back();
  await phone.press("Close");
  await phone.see("1 selected");
});

journey("logs out and leaves nothing of the account", async () => {
  phone.open("zephal://?newChat=last");
  await phone.type("Ask anything", "A secret");
  await phone.press("Add to chat");
  await phone.press("Photos");
  await phone.see("Remove photo.jpg");
  phone.open("zephal://settings");
  await phone.press("Log out");
  await phone.see("Log out of Zephal?");
  await phone.press("Log out");
  await phone.see("Continue with Google");
  // The preferences may keep settings of the device, so they are searched for the draft and the
  // address instead. Every other store must have no key left.
  const { preferences, ...rest } = await phone.stored();
  assert.deepEqual(Object.values(rest).flatMap(Object.keys), []);
  assert.doesNotMatch(JSON.stringify(preferences), /secret|demo@/);
});

// Not a journey, so it runs even after one has failed.
test("the phone's engine takes the code", () => compiled);
