// Starting, awaiting and stopping the programs that scripts run beside each other.
import { spawn } from "node:child_process";
import { connect } from "node:net";
import { createInterface } from "node:readline";
import { setTimeout as pause } from "node:timers/promises";

const running = new Set();

/** Starts a program in its own process group, so that it can be ended together with all that it started. */
export function launch(command, args, { env = {}, onLine } = {}) {
  const child = spawn(command, args, {
    detached: true,
    stdio: ["ignore", "pipe", "pipe"],
    env: { ...process.env, ...env },
  });
  const tail = [];
  const read = (line) => {
    if (!line) return;
    tail.push(line);
    if (tail.length > 40) tail.shift();
    onLine?.(line);
  };
  for (const input of [child.stdout, child.stderr]) createInterface({ input }).on("line", read);
  const ended = new Promise((resolve) => {
    child.on("error", (error) => resolve(error.code === "ENOENT" ? `${command} is missing` : error.message));
    // Unlike "exit", this waits for the last lines of the output.
    child.on("close", (code, signal) => resolve(`it ended with ${signal ?? `code ${code}`}`));
  });
  const started = { child, ended, tail };
  running.add(started);
  ended.then(() => running.delete(started));
  return started;
}

/** Returns false when no process of the group is left. Signal 0 only checks that. */
function signalGroup({ child }, signal) {
  try {
    return process.kill(-child.pid, signal);
  } catch {
    return false;
  }
}

/** Ends a program and waits until nothing that it started is left. */
async function end(started) {
  if (!started.child.pid) return;
  signalGroup(started, "SIGTERM");
  for (const deadline = Date.now() + 5000; signalGroup(started, 0) && Date.now() < deadline;) await pause(50);
  signalGroup(started, "SIGKILL");
  await started.ended;
}

export const endAll = () => Promise.all([...running].map(end));

export function isPortBusy(port) {
  return new Promise((resolve) => {
    const socket = connect({ port, host: "127.0.0.1" });
    socket.on("connect", () => {
      socket.destroy();
      resolve(true);
    });
    socket.on("error", () => resolve(false));
  });
}

const START_SECONDS = 120;

/** Waits until a request succeeds; throws when the program behind the address ends first or the time is up. */
export async function waitForResponse(url, program) {
  const deadline = Date.now() + START_SECONDS * 1000;
  let ended;
  program.ended.then((reason) => (ended = reason));
  while (Date.now() < deadline) {
    if (ended) throw new Error(ended);
    const response = await fetch(url).catch(() => null);
    if (response?.ok) return response;
    await pause(150);
  }
  throw new Error(`${url} did not respond within ${START_SECONDS} seconds`);
}
