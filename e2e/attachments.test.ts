/*
 * Follows photos and files from the moment they are picked until they arrive with a prompt,
 * including failed uploads, refused files, a stopped prompt, a lost connection and the camera.
 * Most tests stage files through the attachment menu, send a prompt and then read what the server
 * received. Uploads can be held back or blocked in the browser to catch the states in between. The
 * recorded turns belong to the app that all tests here share, so a test that counts them must
 * allow for earlier ones.
 */
import assert from "node:assert/strict";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { test } from "node:test";

import type { Page } from "playwright-core";

import { ask, button, eventually, photo, holdBack, promptField, restingPlace, signIn, useApp } from "./support/app.ts";

const app = useApp();

const sunset = photo("sunset.png");
/**
 * The content is no more than the opening line of a PDF, held in memory, so nothing has to lie on
 * the disk.
 */
const report = { name: "report.pdf", mimeType: "application/pdf", buffer: Buffer.from("%PDF-1.4") };

/**
 * Files are given either as contents in memory or as paths, never mixed in one call. The file
 * chooser is awaited from before the press that opens it, because its event would otherwise be
 * lost.
 */
async function add(page: Page, row: "Photos" | "Files", files: (typeof sunset)[] | string[]): Promise<void> {
  await button(page, "Add to chat").click();
  const chooser = page.waitForEvent("filechooser");
  await button(page, row).click();
  await (await chooser).setFiles(files);
}

/**
 * These are just the fields that the tests read from a sent body.
 */
type Turn = { chatId: string; attachments: { fileName: string; gcsId: string }[] };

const turns = () => app.sentBodies<Turn>("/v2/thread/unified");

const UPLOADS = "**/files/uploads/**";
/** The ring around a file that is being uploaded, or one of several. */
const uploadRing = (page: Page) => page.getByLabel(/^Uploading/).first();

/** Stages a photo and a file, and waits until both are uploaded. */
async function addUploaded(page: Page): Promise<void> {
  await add(page, "Photos", [sunset]);
  await add(page, "Files", [report]);
  // A file has its ring from the moment it is staged. Before that, none would seem to be on its way.
  for (const { name } of [sunset, report]) await button(page, `Remove ${name}`).waitFor();
  // One ring is looked for at a time. The wait ends when no ring is left, because the first match
  // moves on to the next file still uploading.
  await uploadRing(page).waitFor({ state: "detached" });
}

test("a photo and a file show their upload, go with the prompt and are there when the chat is opened again", async () => {
  const page = await app.open();
  await signIn(page);
  // Uploads stay pending until the returned function is called, which gives the test time to send
  // the prompt in the middle of them.
  const upload = await holdBack(page, UPLOADS);
  await add(page, "Photos", [sunset]);
  await uploadRing(page).waitFor();
  await add(page, "Files", [report]);
  await promptField(page).fill("What is in these?");
  // Sent while both are still on their way.
  await button(page, "Send message").click();
  await button(page, "Open sunset.png").waitFor();
  // The photo has moved from the composer into the sent prompt while its upload is still held
  // back.
  await button(page, "Remove sunset.png").waitFor({ state: "detached" });
  upload();
  await page.getByText("I have looked at").waitFor();

  // This is the first test of the file, so the first recorded turn is the one sent here.
  const [turn] = await turns();
  assert.deepEqual(
    turn?.attachments.map(({ fileName }) => fileName),
    ["sunset.png", "report.pdf"],
  );
  // The names were compared first, so the list is known to hold two entries. An empty list would
  // pass this check unnoticed.
  assert.ok(turn.attachments.every(({ gcsId }) => gcsId));

  await button(page, "Send message").waitFor();
  await page.goto(`/?chatId=${turn.chatId}`);
  await page.getByText("report.pdf", { exact: true }).first().waitFor();
  const picture = button(page, "Open sunset.png").locator("img");
  // An image element exists before its picture has loaded, and keeps a natural width of 0 if
  // loading fails. A width above 0 proves that the stored photo really came back.
  await page.waitForFunction((image) => (image as HTMLImageElement).naturalWidth > 0, await picture.elementHandle());
});

test("a screen reader hears which upload has failed", async () => {
  const page = await app.open();
  await signIn(page);
  await page.route(UPLOADS, (route) => route.abort());
  await add(page, "Photos", [sunset]);
  await page.getByRole("status").getByText("Upload failed: sunset.png").waitFor();
});

test("once a photo with a long prompt is sent, the composer covers no more than before", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await signIn(page);
  // This element sits above the composer, so its place serves as a gauge of how far the composer
  // reaches up.
  const above = page.getByTestId("scroll-to-bottom");
  const before = await restingPlace(above);
  await add(page, "Photos", [sunset]);
  await button(page, "Remove sunset.png").waitFor();
  await promptField(page).fill("One\nTwo\nThree\nFour");
  // The gauge must first be seen to move. Otherwise the last comparison could pass although
  // nothing had ever grown.
  await eventually(async () => assert.notDeepEqual(await restingPlace(above), before));
  await button(page, "Send message").click();
  await eventually(async () => assert.deepEqual(await restingPlace(above), before));
});

test("what can't be uploaded is refused by name, and a chat takes ten files", async (context) => {
  const page = await app.open({ scheme: "dark" });
  await signIn(page);
  const folder = mkdtempSync(join(tmpdir(), "files-"));
  context.after(() => rmSync(folder, { recursive: true }));
  const [poster, small] = [join(folder, "poster.png"), join(folder, report.name)];
  // That is 10,485,761 bytes, one more than 10 MB, so the limit is tested right at its edge.
  writeFileSync(poster, Buffer.alloc(10 * 1024 * 1024 + 1));
  writeFileSync(small, report.buffer);
  await add(page, "Files", [poster, small]);
  await page
    .getByText("These are over the size limit (10 MB for images, 50 MB for other files): poster.png.")
    .waitFor();
  await button(page, "OK").click();
  // The poster's refusal doesn't take the report down with it: the good file of the same choice
  // stays.
  await button(page, "Remove report.pdf").waitFor();

  // With the report already staged, ten photos would make eleven files and are refused. Nine make
  // exactly ten, and index 8 below is the ninth photo.
  await add(page, "Photos", Array<typeof sunset>(10).fill(sunset));
  await page.getByText("Chats can hold a maximum of 10 files.").waitFor();
  await button(page, "OK").click();
  await add(page, "Photos", Array<typeof sunset>(9).fill(sunset));
  await button(page, "Remove sunset.png").nth(8).waitFor();
});

test("nine files leave room on a small phone, and each can be taken back", async () => {
  const page = await app.open();
  await page.setViewportSize({ width: 360, height: 480 });
  await signIn(page);
  await add(page, "Files", Array<typeof report>(9).fill(report));
  const crosses = button(page, "Remove report.pdf");
  await crosses.nth(8).click();
  // After one is taken back, eight crosses remain, so index 8 matches nothing any more.
  await crosses.nth(8).waitFor({ state: "detached" });
  // On a screen 480 high, the first cross must stay in the lower part, which leaves at least the
  // upper 300 free of the files.
  assert.ok((await restingPlace(crosses.first())).y > 300);
});

test("a prompt that is stopped during its upload is never sent", async () => {
  const page = await app.open();
  await signIn(page);
  // Turns of earlier tests are in the record too. Their number is noted so that they can be cut
  // off below.
  const before = (await turns()).length;
  const upload = await holdBack(page, UPLOADS);
  await add(page, "Photos", [sunset]);
  await button(page, "Remove sunset.png").waitFor();
  await button(page, "Send message").click();
  await button(page, "Stop generating").click();
  // The upload is let go after the stop. This is the moment when a prompt that still waited for it
  // would be sent.
  upload();
  await button(page, "Send message").waitFor();

  await promptField(page).fill("Never mind");
  // The wait is set up before the press, so that a quick response isn't missed.
  const response = page.waitForResponse("**/v2/thread/unified");
  await button(page, "Send message").click();
  await response;
  const sent = (await turns()).slice(before);
  // One turn without attachments proves two things: the stopped prompt never left, and its photo
  // didn't slip into the next one.
  assert.deepEqual(
    sent.map(({ attachments }) => attachments),
    [[]],
  );
});

test("what was sent without a connection comes back in the next new chat, photo and file included", async () => {
  const page = await app.open();
  await signIn(page);
  await addUploaded(page);
  // The route serves one request and is then spent, so the second try further down gets through.
  await page.route("**/v2/thread/unified", (route) => route.abort("connectionreset"), { times: 1 });
  await ask(page, "What is in these?");
  await page.getByText("Connection lost. Check your internet and try again.").waitFor();
  await button(page, "New chat").click();
  await button(page, "Remove sunset.png").waitFor();
  // The files must also outlive a reload, which means that they can't be held in the page's memory
  // alone.
  await page.reload();
  await button(page, "Remove report.pdf").waitFor();
  await button(page, "Send message").click();
  await page.getByText("What is in these?").waitFor();
  await page.getByText("I have looked at sunset.png, report.pdf.").waitFor();
});

test("a photo and a file wait in their chat while another is open, and over a restart, below the chat's end", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await signIn(page);
  await addUploaded(page);
  await page.goto("/?chatId=bakery-names");
  // The other chat must be on the screen before the count, because counting doesn't wait and would
  // find 0 on a page that is still empty.
  await page.getByText(/crumb/i).first().waitFor();
  assert.equal(await button(page, "Remove sunset.png").count(), 0);
  await page.goto("/?chatId=capitals");
  const end = await restingPlace(page.getByText(/^Havana/));
  const strip = await restingPlace(button(page, "Remove sunset.png"));
  // The lower edge of the last message has to lie above the strip of files, so nothing of the chat
  // is hidden behind it.
  assert.ok(end.y + end.height < strip.y);
  await ask(page, "What is in these?");
  await page.getByText("I have looked at sunset.png, report.pdf.").waitFor();
  assert.equal(await button(page, "Remove report.pdf").count(), 0);
});

test("a file that can't be read is taken out of its prompt", async () => {
  const page = await app.open({ path: "/?chatId=capitals" });
  await signIn(page);
  await add(page, "Files", [report]);
  // The refusal is arranged for the next turn alone, so the edited prompt is answered normally.
  await app.server("/test/next", { path: "/v2/thread/unified", status: 422, type: "ATTACHMENT_FILE_UNPARSABLE" });
  await ask(page, "Sum this up");
  await page.getByText("An attachment couldn't be read. Remove it and try again.").waitFor();
  await button(page, "Edit").click();
  await button(page, "Remove report.pdf").click();
  await button(page, "Send edited message").click();
  await page.getByText("Here is how I would go about it.").waitFor();
  assert.deepEqual((await turns()).at(-1)?.attachments, []);
});

/** Replaces the browser's camera with one that shows violet. */
function installCamera(): void {
  // This function is turned into text and run in the page, so it can't use anything from this
  // module.
  navigator.mediaDevices.getUserMedia = async () => {
    const canvas = document.createElement("canvas");
    const drawing = canvas.getContext("2d")!;
    // A canvas stream delivers a new frame when something is drawn. Painting again and again keeps
    // the video running, even though the colour stays the same.
    setInterval(() => {
      drawing.fillStyle = "violet";
      drawing.fillRect(0, 0, canvas.width, canvas.height);
    }, 30);
    return canvas.captureStream(30);
  };
}

test("a photo taken in the panel lands in the composer", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await page.context().grantPermissions(["camera"]);
  // An init script takes effect with the next document, which is why the page is reloaded before
  // signing in.
  await page.addInitScript(installCamera);
  await page.reload();
  await signIn(page);
  await button(page, "Add to chat").click();
  await button(page, "Camera").click();
  // A ready state of 4 means that the video has enough data to play, so there is a picture to
  // take.
  await page.waitForFunction(() => document.querySelector("video")?.readyState === 4);
  // Two quick presses take one photo.
  await button(page, "Take photo").dblclick();
  // One photo is removed and none may be left. Had the double press taken two, the second would
  // keep the next wait from ending.
  await button(page, /^Remove capture-\d+\.jpg$/).click();
  await button(page, /^Remove capture/).waitFor({ state: "detached" });
  await button(page, "Close attachment menu").waitFor({ state: "detached" });
});
