// Serves an exported web build; unknown paths get index.html, as a host of a single-page app does.
import { createReadStream, existsSync, statSync } from "node:fs";
import { createServer } from "node:http";
import { extname, join, normalize } from "node:path";

const TYPES = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ico": "image/x-icon",
  ".ttf": "font/ttf",
};

/** Takes any free port. */
export function serveWeb(root) {
  // Checked outside the promise, so a missing build throws at the call itself instead of
  // rejecting.
  if (!existsSync(join(root, "index.html"))) throw new Error(`${root} is empty: run \`npm run build:web\` first.`);
  const server = createServer((request, response) => {
    // The base only makes the relative address parsable. The query is dropped: `/a.js?v=1` looks
    // up `/a.js`.
    const path = normalize(decodeURIComponent(new URL(request.url ?? "/", "http://x").pathname));
    let file = join(root, path);
    if (!existsSync(file) || statSync(file).isDirectory()) {
      // A missing `/logo.png` gets a 404, while `/settings` has no extension and gets index.html.
      if (extname(path)) return void response.writeHead(404).end();
      file = join(root, "index.html");
    }
    response.writeHead(200, { "content-type": TYPES[extname(file)] ?? "application/octet-stream" });
    createReadStream(file).pipe(response);
  });
  return new Promise((resolve, reject) => {
    server.on("error", reject);
    // Port 0 lets the system choose, so the address can be read only once the server listens.
    server.listen(0, "127.0.0.1", () => {
      const stop = () =>
        new Promise((resolveStop) => {
          // Closing waits for open connections, so those that browsers keep alive are cut right
          // after.
          server.close(resolveStop);
          server.closeAllConnections();
        });
      resolve({ url: `http://localhost:${server.address().port}`, stop });
    });
  });
}
