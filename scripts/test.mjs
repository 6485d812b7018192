// Runs every check of the project and closes with a line `N passed, N failed`.
import { availableParallelism } from "node:os";

import { ensureChromium } from "./lib/chromium.mjs";
import { endAll, launch } from "./lib/processes.mjs";

/**
 * Makes a reader for one count, which is 0 if the line is missing. "Tests: 2 failed, 5 passed, 7
 * total" gives 5 passed and 2 failed.
 */
const number = (pattern) => (output) => Number(pattern.exec(output)?.[1] ?? 0);
const jest = {
  passed: number(/^Tests:.*?(\d+) passed/m),
  failed: number(/^Tests:.*?(\d+) failed/m),
  // The split keeps each heading with the text below it. Jest can repeat failures in its summary,
  // and `indexOf` drops exact repeats.
  failures: (output) =>
    output
      .split(/^(?=PASS |FAIL |Summary of all |Test Suites: )/m)
      .filter((file, index, files) => file.startsWith("FAIL ") && files.indexOf(file) === index)
      .join(""),
};
const nodeTest = {
  passed: number(/^ℹ pass (\d+)/m),
  failed: number(/^ℹ fail (\d+)/m),
  failures: (output) => /^✖ failing tests:[^]*/m.exec(output)?.[0],
};

/** Run in this order, several at once. `after` names a step to wait for. A step without `count` counts as one test. */
const STEPS = [
  { name: "web build", run: "npm run build:web" },
  { name: "types", run: "npm run typecheck" },
  { name: "unit tests", run: "npm run test:unit", count: jest },
  { name: "lint", run: "npm run lint" },
  { name: "formatting", run: "npm run format:check" },
  { name: "unused code", run: "npm run lint:unused" },
  { name: "server tests", run: "npm run test:backend", count: nodeTest },
  { name: "component tests", run: "npm run test:components", count: jest },
  { name: "native project", run: "node scripts/check-native-project.mjs" },
  { name: "journeys", run: "npm run test:journeys", count: nodeTest, after: "web build" },
  { name: "Android app", run: "npm run test:phone", count: nodeTest, after: "web build" },
];
/**
 * Half of the processors, but at least one: 8 give 4 steps at once, and 1 gives 1.
 */
const AT_ONCE = Math.max(1, Math.floor(availableParallelism() / 2));

/**
 * Keeps the workers from taking more steps after a signal, and `run` from reporting the programs
 * that were ended as failures.
 */
let isStopped = false;
for (const signal of ["SIGINT", "SIGTERM"]) {
  process.on(signal, async () => {
    isStopped = true;
    await endAll();
    process.exit(130);
  });
}

let env = { CI: "1", EXPO_OFFLINE: "1", NO_COLOR: "1" };
try {
  // Without a browser the checks still run, only without `CHROMIUM` in their environment.
  env = { ...env, CHROMIUM: ensureChromium() };
} catch (error) {
  console.error(error.message);
}

const total = { passed: 0, failed: 0 };
const results = new Map();

async function run({ name, run: command, count, after }) {
  // `after` has to name a step further up in the list: without an entry in `results`, the step
  // counts as failed and isn't run.
  if (after && !(await results.get(after))) {
    total.failed += 1;
    console.log(`✗ ${name}: not run, since "${after}" failed`);
    return false;
  }
  const start = Date.now();
  const lines = [];
  // No shell is involved, so an argument in `STEPS` can't contain spaces or quotes.
  const [program, ...args] = command.split(" ");
  const reason = await launch(program, args, { env, onLine: (line) => lines.push(line) }).ended;
  if (isStopped) return false;
  const output = lines.join("\n");
  // This is the text that `launch` makes of exit code 0; the two have to change together.
  const isGood = reason === "it ended with code 0";
  const passed = count?.passed(output) ?? Number(isGood);
  // With `||`, a run that breaks off before printing its counts has 0 failures and is counted as
  // 1, so the total can't look good.
  const failed = count?.failed(output) || Number(!isGood);
  total.passed += passed;
  total.failed += failed;
  const seconds = Math.round((Date.now() - start) / 1000);
  console.log(`${isGood ? "✓" : "✗"} ${name}${count ? `: ${passed} passed, ${failed} failed` : ""} (${seconds} s)`);
  if (!isGood) console.log(`${count?.failures(output) || output}\n${reason}\n`);
  return isGood;
}

const waiting = [...STEPS];
/**
 * The workers share one queue. `shift` runs without a pause in between, so no two of them get the
 * same step.
 */
async function work() {
  for (let step = waiting.shift(); step && !isStopped; step = waiting.shift()) {
    // The promise is stored before it is awaited, so that a dependent step in another worker can
    // wait for it.
    const result = run(step);
    results.set(step.name, result);
    await result;
  }
}
await Promise.all(Array.from({ length: AT_ONCE }, work));

if (!isStopped) {
  console.log(`\n${total.passed} passed, ${total.failed} failed`);
  process.exit(total.failed > 0 ? 1 : 0);
}
