/*
 * Gives the HTML pages a common frame, with one style sheet, a header and the title as heading. A
 * caller passes the title as plain text and the body as finished markup, and the html tag treats
 * the two differently: it escapes the first and inserts the second unchanged.
 */
import { html, raw } from "hono/html";

/**
 * Colours that differ between the light and dark schemes are variables, so a new rule should use
 * these to work in both. The text goes into the page through raw, without escaping, and so must
 * not contain a closing style tag.
 */
const STYLE = `
  :root { color-scheme: light dark; --ink: #1c1b1f; --soft: #666; --line: #e2e2e2; --card: #f7f7f8; --accent: #6d28d9; }
  @media (prefers-color-scheme: dark) { :root { --ink: #ededed; --soft: #a1a1a1; --line: #2c2c2c; --card: #161616; --accent: #c4b5fd; } }
  body { margin: 0 auto; max-width: 42rem; padding: 2rem 1.25rem 4rem; font: 16px/1.6 system-ui, sans-serif; color: var(--ink); }
  header { display: flex; align-items: center; gap: .6rem; font-weight: 600; margin-bottom: 2rem; }
  header img { width: 1.75rem; height: 1.75rem; }
  h1 { font-size: 1.75rem; line-height: 1.25; margin: 0 0 .5rem; }
  a { color: var(--accent); }
  .soft { color: var(--soft); font-size: .9rem; }
  .card { background: var(--card); border: 1px solid var(--line); border-radius: 1rem; padding: 1rem 1.25rem; margin: 1rem 0; }
  .prompt { margin-left: 15%; }
  button, .button { display: inline-block; border: 0; border-radius: 2rem; padding: .7rem 1.4rem; font: inherit; font-weight: 600; background: #6d28d9; color: #fff; text-decoration: none; cursor: pointer; }
  input, textarea { box-sizing: border-box; width: 100%; padding: .7rem .9rem; margin: .4rem 0 1rem; border: 1px solid var(--line); border-radius: .75rem; font: inherit; background: transparent; color: inherit; }
  pre { overflow: auto; background: var(--card); border: 1px solid var(--line); padding: 1rem; border-radius: .75rem; font-size: .85rem; }
  table { border-collapse: collapse; display: block; overflow: auto; }
  td, th { border: 1px solid var(--line); padding: .35rem .7rem; text-align: left; }
  img { max-width: 100%; border-radius: .75rem; }
`;

/**
 * What the html tag returns, which is marked as already escaped. A plain string doesn't fit this
 * type, so a body has to come from html or raw.
 */
export type Html = ReturnType<typeof html>;

/**
 * The title may hold text that users wrote, such as the name of a chat, since both places that
 * show it escape it.
 */
export const page = (title: string, body: Html) =>
  html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <link rel="icon" href="/content/zephal.png" />
        <style>
          ${raw(STYLE)}
        </style>
      </head>
      <body>
        <header><img src="/content/zephal.png" alt="" />Zephal</header>
        <main>
          <h1>${title}</h1>
          ${body}
        </main>
      </body>
    </html>`;
