/*
 * Turns a craft into a complete HTML page. craftDocument chooses by type: HTML passes through
 * unchanged, React source is compiled into a page script, and a flowchart is drawn where possible;
 * the rest is shown as text. An app page also loads the script from reactScript, which must run
 * first because it defines the require that the compiled craft calls.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";

import { escapeHtml } from "../pages/escape-html.ts";
import { drawFlowchart } from "./flowchart.ts";

export type CraftToShow = { type: string; content: string };
export type Theme = "light" | "dark";

/**
 * ES modules have no require of their own; this one is used to locate the installed packages.
 */
const require = createRequire(import.meta.url);

/**
 * The colours --ink, --ground and --box are set by COLOURS on the html element, so both themes
 * share these rules.
 */
const PAGE_STYLE = `
  body { margin: 0; font: 16px/1.5 system-ui, sans-serif; color: var(--ink); background: var(--ground); }
  pre { white-space: pre-wrap; padding: 16px; font: 13px/1.5 ui-monospace, monospace; }
  svg { display: block; width: 100%; max-width: 720px; max-height: 100vh; margin: 0 auto; }
  svg text { font: 15px system-ui; fill: var(--ink); } svg .label { font-size: 13px; opacity: .7; }
  svg path { fill: none; stroke: #8b7ab8; stroke-width: 1.6; } svg .tip { fill: #8b7ab8; stroke: none; }
  svg rect { fill: var(--box); stroke: #8b5cf6; stroke-width: 1.4; }`;
const COLOURS: Readonly<Record<Theme, string>> = {
  light: "--ink: #1c1b1f; --ground: #fff; --box: #f5f1ff",
  dark: "--ink: #ededed; --ground: #0a0a0a; --box: #1f1933",
};

const documentWith = (body: string, theme: Theme) =>
  `<!doctype html><html style="color-scheme: ${theme}; ${COLOURS[theme]}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><style>${PAGE_STYLE}</style><body>${body}</body></html>`;

/**
 * Maps each name a craft or React itself may import to its file in the package's cjs folder. Any
 * other import makes the page's require throw.
 */
const MODULES = {
  react: "react.production.js",
  scheduler: "scheduler.production.js",
  "react-dom": "react-dom.production.js",
  "react-dom/client": "react-dom-client.production.js",
  "react/jsx-runtime": "react-jsx-runtime.production.js",
};

/** React as one script that also defines `require`, since crafts import React by name. */
export function reactScript(): string {
  const modules = Object.entries(MODULES).map(([name, file]) => {
    // Only the part before the slash names the package: "react-dom/client" is found in react-dom,
    // as cjs/react-dom-client.production.js.
    const folder = dirname(require.resolve(`${name.split("/")[0]}/package.json`));
    // Each file becomes a method keyed by its import name. The line break before the brace keeps a
    // closing line comment in the file from swallowing it.
    return `${JSON.stringify(name)}(module, exports, require) {${readFileSync(join(folder, "cjs", file), "utf8")}\n}`;
  });
  // A module is entered in loaded before its code runs, so it runs only once, and modules that
  // import each other get the exports made so far instead of looping forever.
  return `const process = { env: { NODE_ENV: "production" } }, sources = {${modules.join(",\n")}}, loaded = {};
function require(name) {
  if (!sources[name]) throw new Error("There is no package " + name + " here.");
  if (!loaded[name]) sources[name](loaded[name] = { exports: {} }, loaded[name].exports, require);
  return loaded[name].exports;
}`;
}

async function appDocument(source: string, scriptUrl: string, theme: Theme): Promise<string> {
  // Imported late: it is large, and only crafts that are apps need it.
  const { default: ts } = await import("typescript");
  const { CommonJS } = ts.ModuleKind;
  // CommonJS output turns imports into calls of the page's require. The ReactJSX setting adds an
  // import of react/jsx-runtime, which is why MODULES lists it. Types are stripped without being
  // checked.
  const { outputText } = ts.transpileModule(source, {
    compilerOptions: {
      module: CommonJS,
      jsx: ts.JsxEmit.ReactJSX,
      target: ts.ScriptTarget.ES2022,
      esModuleInterop: true,
    },
    fileName: "craft.tsx",
  });
  // The function keeps the craft's own names apart from the page's. The craft must have a default
  // export, since that is the component rendered.
  const script = `const module = { exports: {} }; (function (exports) {${outputText}\n})(module.exports);
    const root = require("react-dom/client").createRoot(document.getElementById("root"));
    root.render(require("react").createElement(module.exports.default));`;
  // A "</script" inside the craft would end the script element early. Within a string, "<\/script"
  // means the same to JavaScript but is not seen by the HTML parser.
  const body = `<div id="root"></div><script src="${scriptUrl}"></script><script>${script.replaceAll("</script", "<\\/script")}</script>`;
  return documentWith(body, theme);
}

/** The HTML page that shows a craft. */
export async function craftDocument(craft: CraftToShow, theme: Theme, scriptUrl: string): Promise<string> {
  // The craft is already a whole page, so the theme and the script address play no part.
  if (craft.type === "text/html") return craft.content;
  if (craft.type === "application/craft.react") return appDocument(craft.content, scriptUrl, theme);
  const drawing = craft.type === "application/craft.mermaid" ? drawFlowchart(craft.content) : undefined;
  // Without a drawing, the source itself is shown, escaped so that its markup appears as text.
  return documentWith(drawing ?? `<pre>${escapeHtml(craft.content)}</pre>`, theme);
}
