import { execFileSync } from "node:child_process";
import { globSync } from "node:fs";

import { start as startServer } from "../../backend/server.ts";
import { PHONE_ENGINE, startPhone } from "../../e2e/phone/phone.ts";
import { DEMO } from "../../e2e/support/app.ts";

const BUNDLE = "dist/bench-android";

/** Counts the modules that run until the first screen shows, and the time from the start of the bundle. */
async function measureStart(bundle) {
  const phone = startPhone({ first: "scripts/bench/count-modules.js", bundle });
  try {
    await phone.see("Log in");
    const code = "({ ...countedModules, time: phoneLink.now() - countedModules.startedAt })";
    return JSON.parse(await phone.evaluate(code));
  } finally {
    await phone.end();
  }
}

const ANSWERS = 30;
const FORMULAS_IN_ANSWER = 8;

const formulaAnswers = Array.from({ length: ANSWERS }, (_, index) =>
  Array.from(
    { length: FORMULAS_IN_ANSWER },
    (_, line) => `From this follows $x_{${index}} = \\frac{${line} \\pm \\sqrt{b^2 - 4ac}}{2a}$ for every curve.`,
  ).join("\n\n"),
);

const codeAnswer = `\`\`\`ts\n${"const item: Item = await load(`items/${id}`, 3); // again\n".repeat(2000)}\`\`\``;

/** A chat with these answers, as the server returns it. */
function chatWith(answers) {
  const messages = answers.flatMap((text, index) => {
    const [promptId, answerId] = [`p${index}`, `a${index}`];
    const parentId = index === 0 ? "root" : `a${index - 1}`;
    const common = { timestamp: Date.now() + index };
    return [
      { ...common, id: promptId, parentId, role: "user", content: `Question ${index}` },
      { ...common, id: answerId, parentId: promptId, role: "assistant", contentV2: [{ type: "TEXT", text }] },
    ];
  });
  const childrenOf = ({ id }) => messages.filter(({ parentId }) => parentId === id).map((child) => child.id);
  const thread = messages.map((message) => [message.id, { ...message, childrenId: childrenOf(message) }]);
  return { data: { thread: Object.fromEntries(thread) } };
}

/** The longest step of the app's work while a chat with these answers opens, in ms, and how long all took together. */
async function measureOpening(bundle, answers) {
  const server = await startServer({ port: 0, craftPort: 0 });
  const phone = startPhone({ bundle, server: server.url });
  try {
    await phone.press("Log in");
    await phone.type("Email", DEMO.email);
    await phone.type("Password", DEMO.password);
    await phone.press("Continue");
    await phone.press("Let's go");
    const rule = { path: "/v1/user/history/*", method: "GET", body: chatWith(answers) };
    await fetch(`${server.url}/test/next`, { method: "POST", body: JSON.stringify(rule) });
    await phone.evaluate("(phone.steps.length = 0)");
    phone.open("zephal://?chatId=measured");
    await phone.see(`Question ${answers.length - 1}`);
    // Pressing waits until the app has nothing left to do.
    await phone.press("Open menu");
    const steps = JSON.parse(await phone.evaluate("phone.steps"));
    return { longest: Math.max(...steps), total: steps.reduce((sum, time) => sum + time, 0) };
  } finally {
    await phone.end();
    await server.stop();
  }
}

/** Measures the Android app in the phone's own engine. Returns undefined without the setting PHONE_ENGINE. */
export async function measurePhone() {
  if (!PHONE_ENGINE) return undefined;
  execFileSync("npx", ["expo", "export", "--platform", "android", "--output-dir", BUNDLE], { stdio: "ignore" });
  const [bundle] = globSync(`${BUNDLE}/_expo/static/js/android/*.hbc`);
  return {
    start: await measureStart(bundle),
    formulas: await measureOpening(bundle, formulaAnswers),
    code: await measureOpening(bundle, [codeAnswer]),
  };
}
