/** Reads the signatures of native modules from the installed packages: from specifications and from Kotlin sources. */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";

const MODULES = "node_modules";
const OWN_MODULES = "modules";
const require = createRequire(import.meta.url);

const readJson = (...path: string[]) => JSON.parse(readFileSync(join(...path), "utf8"));

/** React Native's own specifications, and those that packages name for its code generator. */
function specFolders(): string[] {
  // Looks through the app's direct dependencies alone. A package without a codegenConfig or a
  // jsSrcsDir adds nothing, and react-native is left out because its two folders are listed below.
  const named = Object.keys(readJson("package.json").dependencies).flatMap((name) => {
    const folder = readJson(MODULES, name, "package.json").codegenConfig?.jsSrcsDir;
    return folder && name !== "react-native" ? join(name, folder) : [];
  });
  return ["react-native/src/private", "react-native/Libraries", ...named].map((path) => join(MODULES, path));
}

type Annotation = { type: string; params: unknown[]; returnTypeAnnotation: unknown; typeAnnotation?: Annotation };
type Member = { name: string; typeAnnotation: Annotation };
type Schema = { type: string; moduleName: string; spec: { methods: Member[]; eventEmitters?: Member[] } };

/**
 * Parses the specifications with React Native's own code generator and turns its schemas into a
 * table by module name, with each method's parameters and return type and the names of the events.
 */
function turboModules() {
  const { combineSchemasInFileList } = require("@react-native/codegen/lib/cli/combine/combine-js-to-schema.js");
  const schemas: Record<string, Schema> = combineSchemasInFileList(specFolders(), "android", null, "").modules;
  const modules = Object.entries(schemas).filter(
    ([file, { type }]) => type === "NativeModule" && !file.endsWith("IOS"),
  );
  return Object.fromEntries(
    modules.map(([, { moduleName, spec }]) => {
      const methods = spec.methods.map(({ name, typeAnnotation }) => {
        // An optional method has its function type wrapped in one more annotation, so the inner
        // one is taken where there is one.
        const { params, returnTypeAnnotation } = typeAnnotation.typeAnnotation ?? typeAnnotation;
        return [name, { params, returns: returnTypeAnnotation }];
      });
      const events = (spec.eventEmitters ?? []).map(({ name }) => name);
      return [moduleName, { methods: Object.fromEntries(methods), events }];
    }),
  );
}

type NativeFunction = {
  isAsync: boolean;
  isStatic: boolean;
  params: string[];
  /** The function's body is written elsewhere, and with it the names of its parameters. */
  hasUnknownParams: boolean;
};
type Definition = { functions: Record<string, NativeFunction>; properties: string[]; events: string[] };
type ExpoModule = Definition & { classes: Record<string, Definition>; views: Record<string, Definition> };

/**
 * Finds the Kotlin files of Expo's packages and of the app's own modules, and reads one definition
 * from each that names a module. Where two files give the same name, the one read later replaces
 * the other.
 */
function expoModules() {
  const found: Record<string, ExpoModule> = {};
  const packages = [...readdirSync(MODULES), ...readdirSync(join(MODULES, "@expo")).map((name) => join("@expo", name))];
  const folders = [
    ...packages.filter((name) => /^@?expo/.test(name)).map((name) => join(MODULES, name, "android")),
    ...readdirSync(OWN_MODULES).map((name) => join(OWN_MODULES, name, "android")),
  ];
  const files = folders
    .filter(existsSync)
    .flatMap((folder) => readdirSync(folder, { recursive: true }).map((file) => join(folder, String(file))));
  for (const file of files.filter((name) => name.endsWith(".kt"))) {
    const source = readFileSync(file, "utf8");
    if (!/^\s*Name\(/m.test(source)) continue;
    const { name, ...definition } = readDefinition(source);
    if (name) found[name] = definition;
  }
  return found;
}

/**
 * A function rather than a constant, since the lists are filled in place and each definition needs
 * its own.
 */
const emptyDefinition = (): Definition => ({ functions: {}, properties: [], events: [] });

/**
 * Braces and keywords are in one pattern, so that the scan meets them in the order of the source
 * and knows how deep each call lies. A match of a keyword ends just behind its opening
 * parenthesis.
 */
const DEFINITIONS =
  /[{}]|\b(Name|Function|AsyncFunction|StaticFunction|StaticAsyncFunction|Class|Property|Events|View|Prop)\s*(?:<[^({]*>)?\s*\(/g;

/** Expo's module definitions: Function("name") { parameters -> … }, Class(…) { … }, View(…) { Prop(…) }, Events(…). */
function readDefinition(source: string): ExpoModule & { name: string } {
  const code = source.replace(/\/\/[^\n]*/g, "").replace(/\/\*[\s\S]*?\*\//g, "");
  const constants = Object.fromEntries(
    [...code.matchAll(/val (\w+)(?:: String)? = "([^"]*)"/g)].map(([, name, value]) => [name, value]),
  );
  // Gives the text of a quoted argument, or of a constant by the last part of its name: Names.VIEW
  // is looked up as VIEW. Anything else is returned as it stands.
  const textOf = (argument: string) => {
    const word = argument.trim();
    return /^"([^"]*)"$/.exec(word)?.[1] ?? constants[word.split(".").pop()!] ?? word;
  };
  const root = { ...emptyDefinition(), name: "", classes: {}, views: {} } as ExpoModule & { name: string };
  const open: { depth: number; definition: Definition }[] = [{ depth: -1, definition: root }];
  let depth = 0;
  DEFINITIONS.lastIndex = 0;
  for (let match = DEFINITIONS.exec(code); match; match = DEFINITIONS.exec(code)) {
    const [text, kind] = match;
    if (text === "{") depth++;
    if (text === "}") {
      // A class met at depth 2 is pushed with 2. Its own braces raise the depth to 3 and lower it
      // to 2 again, which removes it, while a function's braces inside go from 4 to 3 and leave
      // it.
      depth--;
      while (open.length > 1 && open.at(-1)!.depth >= depth) open.pop();
    }
    if (!kind) continue;

    // The opening parenthesis is already behind, hence level 1. The loop leaves end just after the
    // matching one, so that brackets nested in the arguments don't cut them short.
    let end = DEFINITIONS.lastIndex;
    for (let level = 1; level > 0 && end < code.length; end++) {
      if (/[([]/.test(code[end]!)) level++;
      else if (/[)\]]/.test(code[end]!)) level--;
    }
    const argument = code.slice(DEFINITIONS.lastIndex, end - 1);
    const rest = code.slice(end, end + 400);
    const first = textOf(argument.split(",")[0]!);
    const { definition } = open.at(-1)!;
    if (kind === "Name") root.name ||= first;
    else if (kind.endsWith("Function")) {
      definition.functions[first] = {
        isAsync: kind.includes("Async"),
        isStatic: kind.startsWith("Static"),
        params: parametersOf(rest),
        hasUnknownParams: !/^\s*(Coroutine\s*)?(\w+@\s*)?\{/.test(rest),
      };
    } else if (kind === "Class" || kind === "View") {
      const name = argument.trim().startsWith('"') ? first : argument.split("::")[0]!.trim();
      const made = emptyDefinition();
      root[kind === "Class" ? "classes" : "views"][name] = made;
      // Without a body nothing would close this entry at the right brace, and what follows would
      // be added to it.
      if (/^\s*\{/.test(rest)) open.push({ depth, definition: made });
    } else if (kind === "Events") definition.events.push(...argument.split(",").map(textOf).filter(Boolean));
    else definition.properties.push(first);
    DEFINITIONS.lastIndex = end;
  }
  return root;
}

/** Splits "a: Map<String, Int>, b: Int?" at the commas between parameters. */
function parametersOf(rest: string): string[] {
  const list = /^\s*(?:Coroutine\s*)?(?:\w+@\s*)?\{\s*([^{}]*?)->/s.exec(rest)?.[1] ?? "";
  const parameters = [""];
  let level = 0;
  for (const letter of list) {
    // Map<String, Int> raises the level to 1 at its bracket, so the comma inside stays in the
    // parameter, and the next one at level 0 begins another.
    if (/[<(]/.test(letter)) level++;
    if (/[>)]/.test(letter)) level--;
    if (letter === "," && level === 0) parameters.push("");
    else parameters[parameters.length - 1] += letter;
  }
  return parameters.map((parameter) => parameter.trim()).filter(Boolean);
}

const flagsOf = (name: string) => readJson(MODULES, name, "src/featureFlags/staticFlags.json");

export const readSpecs = () => ({
  modules: turboModules(),
  expo: expoModules(),
  settings: {
    flags: { ...flagsOf("react-native-worklets"), ...flagsOf("react-native-reanimated") },
    nitroVersion: readJson(MODULES, "react-native-nitro-modules", "package.json").version,
  },
});
