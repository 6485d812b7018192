import { readdirSync } from "node:fs";

import ts from "typescript";

/** A file that exists only here: it assigns the exports of each browser file to those of the phone's file. */
const CHECK = "browser-files.check.ts";

test("every browser file exports what the phone's file does, with fitting types", () => {
  const files = readdirSync("src", { recursive: true, encoding: "utf8" });
  const names = files.flatMap((file) => /^(.+)\.web\.tsx?$/.exec(file)?.[1] ?? []);
  const check = names.map(
    (name) => `({}) as typeof import("./src/${name}.web") satisfies typeof import("./src/${name}");`,
  );

  const { config } = ts.readConfigFile("tsconfig.json", ts.sys.readFile);
  const { options } = ts.parseJsonConfigFileContent(config, ts.sys, ".");
  const host = ts.createCompilerHost(options);
  const { getSourceFile } = host;
  host.getSourceFile = (file, target, ...rest) =>
    file.endsWith(CHECK) ? ts.createSourceFile(file, check.join("\n"), target) : getSourceFile(file, target, ...rest);
  const program = ts.createProgram(["src/uniwind-types.d.ts", "expo-env.d.ts", CHECK], options, host);

  const problems = program.getSemanticDiagnostics(program.getSourceFile(CHECK));
  expect(problems.map(({ messageText }) => ts.flattenDiagnosticMessageText(messageText, " "))).toEqual([]);
  expect(names).not.toEqual([]);
});
