/*
 * Starts two HTTP servers on this machine, the main one and the site for crafts, over one shared
 * `Server` object. `start` opens both ports first, then writes their addresses and the seeded data
 * into that object, so handlers have to read `state` from it on each request. Run directly, it
 * takes its ports from the environment.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";

import { getRequestListener } from "@hono/node-server";

import { craftSite } from "./craft-site/craft-site.ts";
import { seededState } from "./seeds/seeds.ts";
import { createApp } from "./app.ts";
import { emptyState, type Server } from "./state.ts";

type Running = { url: string; stop: () => Promise<void> };

async function listen(fetch: Parameters<typeof getRequestListener>[0], port: number): Promise<Running> {
  const server = createServer(getRequestListener(fetch));
  // A port that can't be opened is reported by the "error" event, not by a throw of `listen`, so
  // both outcomes have to settle this promise.
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject).listen(port, "127.0.0.1", resolve);
  });
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    async stop() {
      // `close` refuses new connections but waits for the open ones. Without the next line, a
      // kept-alive or streaming connection could hold up the stop.
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await closed;
    },
  };
}

/** Port 0 takes any free one. */
export async function start({ port, craftPort }: { port: number; craftPort: number }) {
  const server: Server = { origin: "", craftOrigin: "", state: emptyState(), pace: 1 };
  const main = await listen(createApp(server).fetch, port);
  // If the second port fails, the first server is stopped again, so that a failed start leaves
  // nothing listening.
  const crafts = await listen(craftSite(server).fetch, craftPort).catch(async (error: unknown) => {
    await main.stop();
    throw error;
  });
  // The origins are known only now: with port 0, the system picks the number while listening. The
  // seeds need the origin, so they come last.
  server.origin = main.url;
  server.craftOrigin = crafts.url;
  server.state = seededState(server.origin);
  return {
    url: main.url,
    craftUrl: crafts.url,
    stop: async () => void (await Promise.all([main.stop(), crafts.stop()])),
  };
}

declare global {
  // eslint-disable-next-line @typescript-eslint/consistent-type-definitions -- only an interface adds to one that exists
  interface ImportMeta {
    /** Whether this file was started directly, not imported. */
    readonly main: boolean;
  }
}

if (import.meta.main) {
  // `??` keeps a PORT of "0", which then takes any free port.
  const port = Number(process.env.PORT ?? 8787);
  const craftPort = Number(process.env.CRAFT_PORT ?? 8788);
  try {
    const { url, craftUrl } = await start({ port, craftPort });
    console.log(`The stand-in server runs at ${url}, its site for crafts at ${craftUrl}`);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
    console.error(
      `Port ${(error as { port?: number }).port} is in use: stop the program that has it, or set PORT and CRAFT_PORT.`,
    );
    process.exitCode = 1;
  }
}
