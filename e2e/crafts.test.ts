/*
 * Tests crafts, small web pages that an answer contains, from the first line of their code to a
 * shared link, and the way in which files made inside them reach a phone app. The first test slows
 * the answer down to see the code being written, then speeds it up and uses the finished craft.
 * The second needs no sign-in: it builds a sandboxed frame on a blank page and collects in Node
 * what the injected script hands over.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { test } from "node:test";

import { ask, button, choose, eventually, signIn, useApp } from "./support/app.ts";

const app = useApp();

test("a craft is watched while it is written, runs when it is done, and is shared", async () => {
  const page = await app.open({ reducedMotion: "no-preference" });
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  /** Waits until a text like this has been copied, and returns it. */
  const copied = (text: RegExp) =>
    eventually(async () => {
      // The clipboard may still hold an earlier text, so it is read again until it matches.
      const found = await page.evaluate(() => navigator.clipboard.readText());
      assert.match(found, text);
      return found;
    });
  const chooseOption = async (option: string) => {
    await button(page, "Craft options").click();
    await choose(page, option);
  };
  await signIn(page);
  // The slow pace leaves time to open the craft while it is unfinished. At that stage there must
  // be code but no frame, and the faster pace then brings it to its end.
  await app.server("/test/pace", { times: 0.1 });
  await ask(page, "Make a web page to breathe by");

  await button(page, /Generating craft/).click();
  await page.getByText("<!doctype html>").waitFor();
  assert.equal(await page.locator("iframe").count(), 0);
  await app.server("/test/pace", { times: 20 });

  // The craft runs in a frame within a frame. The locator is resolved at each use, so it still
  // works after the preview has been closed and opened again.
  const craft = page.frameLocator("iframe").frameLocator("iframe");
  await craft.getByRole("button", { name: "Breathe in" }).waitFor();
  await button(page, "Show code").click();
  await page.getByText("<!doctype html>").waitFor();
  // The connection is cut while the code is shown, so opening the preview has to load it anew and
  // fails. It is restored before trying again.
  await page.context().setOffline(true);
  await button(page, "Show preview").click();
  await page.getByText("This craft couldn't be previewed.").waitFor();
  await page.context().setOffline(false);
  await button(page, "Try again").click();
  await craft.getByRole("button", { name: "Breathe in" }).waitFor();
  await button(page, "Show code").click();
  await chooseOption("Copy code");
  // The pattern is tied to both ends and spans line breaks, so a copy that is cut short doesn't
  // pass.
  await copied(/^<!doctype html>[^]*<\/html>$/);

  await chooseOption("Share link");
  const address = await copied(/^http.*\/shared\/.+$/);
  // A browser without a share sheet copies the link, and says so.
  await page.getByRole("alertdialog", { name: "Link copied." }).getByRole("button", { name: "OK" }).click();
  await button(page, "Close").click();
  await button(page, "Breathe with me Web page").waitFor();
  await page.goto(address);
  // The shared page holds the craft one frame deep, unlike the two frames in the chat.
  await page.frameLocator("iframe").getByRole("button", { name: "Breathe in" }).waitFor();
});

test("on a phone, a craft hands the files that it has made to the app, from a frame without an origin too", async () => {
  const page = await app.open();
  const files: string[] = [];
  // The function lives in Node and can be called from the page and its frames. It decodes the part
  // behind the base64 mark, so a file named told with the text told is listed as "told: told".
  await page.context().exposeFunction("take", (message: string) => {
    const { name, data } = JSON.parse(message) as { name: string; data: string };
    files.push(`${name}: ${atob(data.split(";base64,")[1]!)}`);
  });
  // This stands in for the bridge of the native app's web view and passes its messages on to take.
  await page.addInitScript("globalThis.ReactNativeWebView = { postMessage: (message) => take(message) };");
  // The script that the Android app injects into its web view. The web app doesn't run it.
  await page.addInitScript(
    /FORWARD_DOWNLOADS = `([^`]+)`/.exec(readFileSync("src/platform/media/page-downloads.ts", "utf8"))![1]!,
  );
  // Init scripts run when a document is created, so a new one is opened after both have been
  // added.
  await page.goto("about:blank");
  // The link holds an inner element, so a press on it doesn't hit the link itself. The button
  // offers three files whose addresses are revoked at once, through a loose link, a dispatched
  // event and a link that is briefly in the page.
  const craft = `
    <a download="plain.txt" href="data:,plain"><b>A file in the page</b></a>
    <button>Files that are forgotten at once</button>
    <script>
      const offer = (name, click) => {
        const link = document.createElement("a");
        link.download = name;
        link.href = URL.createObjectURL(new Blob([name]));
        click(link);
        URL.revokeObjectURL(link.href);
      };
      document.querySelector("button").onclick = () => {
        offer("clicked", (link) => link.click());
        offer("told", (link) => link.dispatchEvent(new MouseEvent("click")));
        offer("within", (link) => (document.body.append(link), link.click(), link.remove()));
      };
    </script>`;
  await page.evaluate((source) => {
    const frame = document.createElement("iframe");
    // Without the permission for the same origin, the frame gets an opaque one and can't reach
    // into the page around it.
    frame.setAttribute("sandbox", "allow-scripts allow-downloads");
    frame.srcdoc = source;
    document.body.append(frame);
  }, craft);
  const frame = page.frameLocator("iframe");
  await frame.getByText("A file in the page").click();
  await frame.getByRole("button").click();
  const expected = ["clicked: clicked", "plain.txt: plain", "told: told", "within: within"];
  // The files may arrive in any order, so they are sorted before the comparison, and the expected
  // list is written in sorted order.
  await eventually(() => assert.deepEqual(files.sort(), expected));
});
