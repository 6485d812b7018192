import { Hono } from "hono";
import { html, raw } from "hono/html";

import { type Env, found, HttpError, httpErrorResponse } from "../api.ts";
import { logFault } from "../log.ts";
import type { Server } from "../state.ts";
import { craftDocument, type CraftToShow, reactScript, type Theme } from "./craft-document.ts";

/** What a craft may do. Without "allow-same-origin" it can't read the data of this site or of other crafts. */
const SANDBOX = "allow-scripts allow-forms allow-downloads allow-modals";

const FRAME_STYLE = raw("html, body, iframe { margin: 0; border: 0; width: 100%; height: 100%; display: block; }");

/** Tells the embedding page that it is ready, then shows each craft that this page sends. */
const RENDER_SCRIPT = `
  const frame = document.querySelector("iframe");
  addEventListener("message", async ({ data, source }) => {
    if (source !== parent || !data?.craft) return;
    const response = await fetch("/document", { method: "POST", body: JSON.stringify(data) });
    // Many pages set no background and expect white. Set earlier, it would flash in the dark scheme.
    frame.onload = () => (frame.style.background = "white");
    frame.srcdoc = await response.text();
  });
  parent.postMessage({ state: "ready" }, "*");`;

/** The site that runs crafts. It has an origin of its own, so that a craft can't reach what the app stores. */
export function craftSite(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  const scriptUrl = () => `${server.craftOrigin}/react.js`;

  app.get("/render", (c) =>
    c.html(
      html`<!doctype html>
        <meta charset="utf-8" />
        <title>Craft</title>
        <style>
          ${FRAME_STYLE}
        </style>
        <iframe sandbox="${SANDBOX}" title="Craft"></iframe>
        <script>
          ${raw(RENDER_SCRIPT)};
        </script>`,
    ),
  );

  app.post("/document", async (c) => {
    const { craft, resolvedTheme } = await c.req.json<{ craft: CraftToShow; resolvedTheme: Theme }>();
    return c.text(await craftDocument(craft, resolvedTheme === "dark" ? "dark" : "light", scriptUrl()));
  });
  app.get("/react.js", (c) => c.body(reactScript(), 200, { "content-type": "text/javascript" }));

  app.get("/shared/:id", async (c) => {
    const { craft } = found(server.state.sharedCrafts.get(c.req.param("id")), "SHARED_CRAFT_NOT_FOUND", "craft");
    const shown = { type: craft.attributes.type, content: craft.content };
    return c.html(
      html`<!doctype html>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>${craft.attributes.title}</title>
        <style>
          ${FRAME_STYLE}
        </style>
        <iframe sandbox="${SANDBOX}" srcdoc="${await craftDocument(shown, "light", scriptUrl())}"></iframe>`,
    );
  });

  app.onError((error, c) => {
    if (error instanceof HttpError) return httpErrorResponse(c, error);
    logFault(`${c.req.method} ${c.req.path}`, error);
    return c.text("This craft can't be shown.", 500);
  });
  return app;
}
