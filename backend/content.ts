/*
 * Builds the routes for static content, which look up or draw a file by name and send it with its
 * type and caching time. Lookups that find nothing yield undefined, which found turns into an
 * error response.
 */
import { readFile } from "node:fs/promises";

import { type Context, Hono } from "hono";

import { type Env, found } from "./api.ts";
import { iconAt, siteIcon } from "./drawing/icons.ts";
import { pictureOf } from "./drawing/pictures.ts";
import { modelCatalogue } from "./models.ts";
import type { Server } from "./state.ts";

/**
 * Browsers may keep an image for 86400 seconds, which is one day.
 */
const image = (c: Context, png: Uint8Array | undefined) =>
  c.body(found(png, "IMAGE_NOT_FOUND", "image") as Uint8Array<ArrayBuffer>, 200, {
    "content-type": "image/png",
    "cache-control": "max-age=86400",
  });

/** What a content delivery network serves in production: the model catalogue, icons, pictures and videos. */
export function contentRoutes(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  // With no-cache a browser may store the catalogue but must check with the server before using it
  // again.
  app.get("/content/models.json", (c) => c.json(modelCatalogue(server.origin), 200, { "cache-control": "no-cache" }));
  app.get("/content/favicon/faviconV2", (c) => {
    const address = c.req.query("url") ?? "";
    // new URL throws on an invalid address, so canParse is asked first. A missing or invalid
    // address ends as an image not found, and only the host name counts for the icon.
    return image(c, URL.canParse(address) ? siteIcon(new URL(address).hostname) : undefined);
  });
  app.get("/content/pictures/:name{.+\\.png}", (c) => image(c, pictureOf(c.req.param("name").replace(".png", ""))));
  // The pattern allows letters, digits, underscores and hyphens before ".mp4", so a name cannot
  // contain a slash and the file is looked up directly in assets.
  app.get("/content/videos/:name{[\\w-]+\\.mp4}", async (c) => {
    // Any failure to read the file becomes undefined and so a video not found.
    const video = await readFile(new URL(`assets/${c.req.param("name")}`, import.meta.url)).catch(() => undefined);
    return c.body(found(video, "NOT_FOUND", "video"), 200, {
      "content-type": "video/mp4",
      "cache-control": "max-age=86400",
    });
  });
  // Must stay last: its pattern matches every path below /content/ and would otherwise take the
  // requests meant for the routes above.
  app.get("/content/:path{.+}", (c) => image(c, iconAt(c.req.param("path"))));
  return app;
}
