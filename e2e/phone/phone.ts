/**
 * Runs the app's Android bundle without a phone: the files in native/ replace its native side. The bundle runs in Node,
 * or in the phone's own engine where the setting PHONE_ENGINE names it (see engine.cpp).
 */
import { execFileSync, spawn } from "node:child_process";
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import vm from "node:vm";

import { transformSync } from "@babel/core";

import "../../scripts/lib/development-settings.js";
import { readSpecs } from "./specs.ts";

export const PHONE_ENGINE = process.env.PHONE_ENGINE;

/** The server's address in the settings of the bundle. */
const SERVER = "http://localhost:8787";

const TIMEOUT_MS = 60_000;

export type Stored = Record<string, Record<string, unknown>>;

type PhoneOptions = {
  /** JavaScript or, for the phone's engine, its bytecode. */
  bundle: string;
  /** A script that runs before the bundle. */
  first?: string;
  /** The address of the stand-in server, where it isn't the usual one. */
  server?: string;
  /** What an earlier run has left on the device. */
  stored?: Stored;
  /** The link of another app that opens this one. */
  openedBy?: string;
};

type Message = { kind: string; text: string };
type NetworkRequest = {
  id: number;
  what: string;
  url: string;
  method: string;
  headers: Record<string, string>;
  body?: string;
  /** The id of the request to abort. */
  request: number;
};
type Engine = { send: (message: object) => void; close: () => void };

/** Errors that would end the app, and calls that a native module would refuse. */
const PROBLEMS = ["crash", "fault", "rejection", "end", "missing"];

let specs: ReturnType<typeof readSpecs> & { settings: { manifest?: object } };

export function startPhone({ bundle, first, server = SERVER, ...settings }: PhoneOptions) {
  specs ??= readSpecs();
  specs.settings.manifest ??= readManifest();
  const setUp = `globalThis.phoneSpecs = ${JSON.stringify({ ...specs, settings: { ...specs.settings, ...settings } })};`;
  const native = `${setUp}\n${bundleNative()}`;
  const problems: string[] = [];
  const waiting: Record<string, ((text: string) => void)[]> = {};
  const requests = new Map<number, AbortController>();

  function receive(line: string) {
    const message = JSON.parse(line) as Message & NetworkRequest;
    const { kind, text } = message;
    if (kind === "request") void sendToNetwork(message);
    else if (PROBLEMS.includes(kind)) problems.push(`${kind}: ${text}`);
    else waiting[kind]?.shift()?.(text);
  }

  /** Sends a request of the app to the network, or aborts one. */
  async function sendToNetwork({ id, what, url, method, headers, body, request }: NetworkRequest) {
    if (what === "abort") return requests.get(request)?.abort();
    const stop = new AbortController();
    requests.set(id, stop);
    const respond = (part: object) => engine.send({ id, ...part });
    try {
      const target = url.replace(SERVER, server);
      const response = await fetch(target, { method, headers, body, signal: stop.signal });
      respond({ status: response.status, statusText: response.statusText, headers: [...response.headers], url });
      for await (const chunk of response.body ?? []) respond({ data: Buffer.from(chunk).toString("base64") });
      respond({ isLast: true });
    } catch {
      respond({
        error: stop.signal.aborted ? "Canceled" : "Failed to connect to localhost/127.0.0.1:8787",
        isLast: true,
      });
    } finally {
      requests.delete(id);
    }
  }

  const bundles = first ? [first, bundle] : [bundle];
  const engine = PHONE_ENGINE
    ? inPhoneEngine(PHONE_ENGINE, native, bundles, receive)
    : inNode(native, bundles, receive);

  const act = (action: string, details = {}) => engine.send({ do: action, ...details });
  /** Makes the phone act, and resolves with the text of its next message of this kind. */
  const ask = (action: string, kind: string, details = {}) =>
    new Promise<string>((resolve) => {
      (waiting[kind] ??= []).push(resolve);
      act(action, details);
    });

  /** Waits until the text is on the screen. */
  async function see(text: string): Promise<void> {
    let screen = "";
    for (const end = Date.now() + TIMEOUT_MS; Date.now() < end; await pause(50)) {
      screen = await ask("look", "screen");
      if (problems.length > 0) break;
      if (screen.includes(text)) return;
    }
    const reason = problems.length > 0 ? problems.join("\n") : `"${text}" never came.`;
    throw new Error(`${reason}\n\nOn the screen:\n${screen}`);
  }

  /** What the app has stored on the device. */
  const stored = async (): Promise<Stored> => JSON.parse(await ask("stored", "value"));

  act("run");
  return {
    see,
    stored,
    async press(label: string) {
      await see(label);
      await ask("wait", "idle");
      act("press", { label });
    },
    async type(label: string, text: string) {
      await see(label);
      act("type", { label, text });
    },
    /** Types on where the keyboard is. */
    typeOn: (text: string) => act("typeOn", { text }),
    /** Opens the menu of a view without a finger, as a screen reader does. */
    async hold(label: string) {
      await see(label);
      await ask("wait", "idle");
      act("hold", { label });
    },
    back: () => act("back"),
    open: (url: string) => act("open", { url }),
    evaluate: (code: string) => ask("evaluate", "value", { code }),
    /** Ends the app as the system does, and returns what it has stored. */
    async end(): Promise<Stored> {
      const left = await stored();
      engine.close();
      if (problems.length > 0) throw new Error(problems.join("\n"));
      return left;
    },
  };
}

function readManifest() {
  const config = execFileSync("npx", ["expo", "config", "--json", "--type", "public"], { encoding: "utf8" });
  return JSON.parse(config.slice(config.indexOf("{")));
}

/** The files of native/ as one script for any engine. */
function bundleNative(): string {
  const plugins = ["@babel/plugin-transform-modules-commonjs", "@babel/plugin-transform-block-scoping"];
  const folder = join(import.meta.dirname, "native");
  const modules = readdirSync(folder).map((file) => {
    const source = readFileSync(join(folder, file), "utf8");
    const { code } = transformSync(source, { plugins, configFile: false, babelrc: false })!;
    return `"./${file}": function (exports, require) { ${code}\n}`;
  });
  return `(function () {
    const modules = { ${modules.join(",\n")} };
    const loaded = {};
    function require(name) {
      if (!loaded[name]) modules[name]((loaded[name] = {}), require);
      return loaded[name];
    }
    require("./phone.mjs");
  })();`;
}

function inPhoneEngine(engine: string, native: string, bundles: string[], receive: (line: string) => void): Engine {
  const folder = mkdtempSync("dist/phone-");
  const nativeFile = join(folder, "native.js");
  writeFileSync(nativeFile, native);
  const child = spawn(engine, [nativeFile, ...bundles], { stdio: ["pipe", "pipe", "ignore"] });
  let rest = "";
  child.stdout.setEncoding("utf8").on("data", (text: string) => {
    const lines = (rest + text).split("\n");
    rest = lines.pop()!;
    lines.forEach(receive);
  });
  // A response may still be on its way when the app ends.
  child.stdin.on("error", () => {});
  child.on("exit", (code, signal) => {
    rmSync(folder, { recursive: true, force: true });
    if (!child.killed) receive(JSON.stringify({ kind: "end", text: `the engine ended with ${signal ?? code}` }));
  });
  return {
    send: (message) => void child.stdin.write(`${JSON.stringify(message)}\n`),
    close: () => void child.kill(),
  };
}

function inNode(native: string, bundles: string[], receive: (line: string) => void): Engine {
  const phoneLink = { send: receive, now: () => performance.now() };
  const context = vm.createContext({ phoneLink, TextEncoder, TextDecoder, HermesInternal: { hasPromise: () => true } });
  vm.runInContext(native, context, { filename: "native.js" });
  for (const file of bundles) vm.runInContext(readFileSync(file, "utf8"), context, { filename: basename(file) });
  const { phone } = context as unknown as { phone: { tick: () => number; receive: (line: string) => void } };
  const reject = (error: unknown) =>
    receive(JSON.stringify({ kind: "rejection", text: error instanceof Error ? error.stack : String(error) }));
  process.on("unhandledRejection", reject);
  let isOpen = true;
  async function run() {
    while (isOpen) {
      const wait = phone.tick();
      await (wait > 0 ? pause(Math.min(wait, 5)) : new Promise(setImmediate));
    }
  }
  void run();
  return {
    send: (message) => void setImmediate(() => isOpen && phone.receive(JSON.stringify(message))),
    close() {
      isOpen = false;
      process.off("unhandledRejection", reject);
    },
  };
}
