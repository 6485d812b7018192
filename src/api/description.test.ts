/*
 * Runs the API generator in a temporary copy of its inputs and compares the result, path by path
 * and text by text, with the generated client in the project. Paths are relative to the working
 * directory, so the test has to start at the project's root.
 */
import { execFileSync } from "node:child_process";
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join, resolve } from "node:path";

const DESCRIPTION = "src/api/description.yaml";
const GENERATED = "src/api/generated";

/**
 * Cutting off the folder's own length leaves keys that match between the copy and the project.
 */
function filesBelow(folder: string): Record<string, string> {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  const paths = files.map(({ parentPath, name }) => join(parentPath, name));
  return Object.fromEntries(paths.map((path) => [path.slice(folder.length), readFileSync(path, "utf8")]));
}

test("the generated client is that of the description: run `npm run generate:api` after a change", () => {
  const copy = mkdtempSync(join(tmpdir(), "zephal-api-"));
  try {
    for (const file of [DESCRIPTION, "openapi-ts.config.ts", "tsconfig.json"]) cpSync(file, join(copy, file));
    symlinkSync(resolve("node_modules"), join(copy, "node_modules"));
    // The generator needs the newer Node that is among the packages.
    const PATH = [resolve("node_modules/.bin"), process.env.PATH].join(delimiter);
    // A failing generator throws here, before anything is compared.
    execFileSync("openapi-ts", { cwd: copy, env: { ...process.env, PATH }, stdio: "pipe" });
    expect(filesBelow(join(copy, GENERATED))).toEqual(filesBelow(GENERATED));
  } finally {
    // This removes the link to the packages, not the packages it points to.
    rmSync(copy, { recursive: true });
  }
}, 30_000);
