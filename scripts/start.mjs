// Starts the stand-in server and the app in the browser, and stops both on Ctrl-C.
import { existsSync } from "node:fs";

import { endAll, isPortBusy, launch, waitForResponse } from "./lib/processes.mjs";

const SERVER = "http://localhost:8787";
const APP_PORT = Number(process.env.APP_PORT ?? 8081);
const APP = `http://localhost:${APP_PORT}`;

/**
 * Ending the programs also settles their `ended` promises, whose handlers below call `exit` again.
 * The flag keeps the first message and exit code.
 */
let isExiting = false;
async function exit(message, code = 1) {
  if (isExiting) return;
  isExiting = true;
  if (message) console.error(message);
  await endAll();
  process.exit(code);
}
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) {
  process.on(signal, () => void exit(signal === "SIGINT" ? "\nStopped." : undefined, 0));
}

if (!existsSync("node_modules/expo")) await exit("The packages are missing: run `npm ci` first.");
await import("./lib/development-settings.js");
for (const [port, what] of [
  [8787, "the stand-in server"],
  [8788, "the stand-in's site for crafts"],
  [APP_PORT, "the app (or choose another port: APP_PORT=8090 npm start)"],
]) {
  // Otherwise a program that already listens there could answer the requests below in place of the
  // one started here.
  if (await isPortBusy(port)) await exit(`Port ${port} is in use, and ${what} needs it: stop the program that has it.`);
}

const show = (line) => console.log(line);
const server = launch(process.execPath, ["--watch", "backend/server.ts"], {
  env: { PORT: "8787", CRAFT_PORT: "8788" },
  onLine: show,
});
const app = launch("npx", ["expo", "start", "--web", "--localhost", "--port", String(APP_PORT)], {
  env: { BROWSER: "none", EXPO_OFFLINE: "1" },
  // Shows only lines that look like failures. The others still reach `tail`, from which the
  // message below takes the last five.
  onLine: (line) => /error|unable|failed to (resolve|compile)/i.test(line) && show(line),
});

for (const [name, program, url] of [
  ["The stand-in server", server, `${SERVER}/`],
  ["The app", app, APP],
]) {
  try {
    const page = await waitForResponse(url, program);
    // The app is bundled at the first request for it. This one saves the developer the wait.
    const script = program === app && /<script src="([^"]+)"/.exec(await page.text())?.[1];
    // In HTML, an `&` in the address is written `&amp;`. The base completes an address that is
    // only a path.
    if (script) await fetch(new URL(script.replaceAll("&amp;", "&"), APP));
  } catch (error) {
    await exit(`${name} did not start: ${error.message}.\n${program.tail.slice(-5).join("\n")}`);
  }
}

console.log(`
  Zephal runs at  ${APP}
  Demo account    demo@zephal.test  zephal-demo
  Mails it sends  ${SERVER}/mails
  Stop with Ctrl-C.
`);

for (const [name, program] of [
  ["The stand-in server", server],
  ["The app", app],
]) {
  // Also fires when the program ended before this handler was attached, because a settled promise
  // still calls it.
  program.ended.then((reason) => exit(`${name} stopped: ${reason}.`));
}
