// Checks what may lean on what: a room imports only from rooms below it, chats work without any view,
// and no files import each other in a circle.
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative, resolve, sep } from "node:path";

import ts from "typescript";

/** From the roof down. */
const ROOMS = [
  "workbench",
  "app",
  "chat-screen",
  "shell",
  "projects",
  "drawer",
  "composer",
  "attachments",
  "conversation",
  "answer-content",
  "account",
  "chat",
  "models",
  "markdown",
  "design",
  "api",
  "i18n",
  "utils",
  "platform",
];

/** A whole turn runs and is tested without a screen. Markdown can be read without one. */
const WITHOUT_VIEWS = /^chat\/(tree|parts|store|live|turn|staged)\//;
const VIEWS = /^(react-native$|@\/(design|markdown(?!\/reading\/))\/)/;

const src = resolve("src");
const files = readdirSync(src, { recursive: true })
  .map((file) => file.split(sep).join("/"))
  .filter((file) => /\.tsx?$/.test(file) && !file.endsWith(".d.ts") && !file.startsWith("api/generated/"));
const known = new Set(files);

function importsOf(file) {
  const { importedFiles } = ts.preProcessFile(readFileSync(join(src, file), "utf8"), true, true);
  return importedFiles.map(({ fileName }) => fileName);
}

/** The files that an import reaches, a browser twin included. */
function reached(file, name) {
  if (!name.startsWith("@/") && !name.startsWith(".")) return [];
  const path = name.startsWith("@/")
    ? name.slice(2)
    : relative(src, resolve(src, dirname(file), name))
        .split(sep)
        .join("/");
  return ["", ".ts", ".tsx", ".web.ts", ".web.tsx", "/index.ts", "/index.tsx"]
    .map((ending) => path + ending)
    .filter((candidate) => known.has(candidate) && candidate !== file);
}

const problems = [];
const edges = new Map();
for (const file of files) {
  const room = ROOMS.indexOf(file.split("/")[0]);
  if (room < 0 && file.includes("/")) problems.push(`${file} stands in no known room`);
  const names = importsOf(file);
  const targets = names.flatMap((name) => reached(file, name));
  edges.set(file, targets);
  if (WITHOUT_VIEWS.test(file)) {
    for (const name of names.filter((name) => VIEWS.test(name)))
      problems.push(`${file} draws nothing, but imports ${name}`);
  }
  for (const target of targets) {
    const targetRoom = ROOMS.indexOf(target.split("/")[0]);
    if (targetRoom >= 0 && targetRoom < room) problems.push(`${file} imports ${target}, which stands above it`);
  }
}

const state = new Map();
function visit(file, path) {
  if (state.get(file) === "done") return;
  if (state.get(file) === "open") {
    problems.push(`in a circle: ${[...path.slice(path.indexOf(file)), file].join(" -> ")}`);
    return;
  }
  state.set(file, "open");
  for (const target of edges.get(file) ?? []) visit(target, [...path, file]);
  state.set(file, "done");
}
for (const file of files) visit(file, []);

for (const problem of problems) console.error(problem);
console.log(`${files.length} files, ${problems.length} wrong imports`);
process.exitCode = problems.length > 0 ? 1 : 0;
