/*
 * Puts the whole server together as one Hono app. A request passes the CORS headers and the
 * watcher of the test switches, then reaches the routes in the order they are mounted here. What
 * the API handlers throw ends up in the error handler below, which turns it into a response.
 */
import { Hono } from "hono";
import { cors } from "hono/cors";

import { apiRoutes, type Env, HttpError, httpErrorResponse } from "./api.ts";
import { accountArea, accountSetup } from "./areas/account.ts";
import { filesArea, fileStore } from "./areas/files.ts";
import { foldersArea } from "./areas/folders.ts";
import { historyArea } from "./areas/history.ts";
import { projectMembersArea } from "./areas/project-members.ts";
import { projectChatsArea, projectsArea } from "./areas/projects.ts";
import { sharedLinksArea } from "./areas/shared-links.ts";
import { contentRoutes } from "./content.ts";
import { logFault } from "./log.ts";
import { mailPages } from "./pages/mail-pages.ts";
import { webPages } from "./pages/web-pages.ts";
import { SignInError } from "./sign-in/accounts.ts";
import { firebaseAuth, signInErrorResponse } from "./sign-in/firebase-auth.ts";
import type { Server } from "./state.ts";
import { testSwitches } from "./test-switches.ts";
import { turnRoute } from "./turn/turn.ts";

/**
 * Each area gets the same function to add its operations, and all of them land under `/vexor/api`.
 */
const AREAS = [
  accountArea,
  historyArea,
  foldersArea,
  sharedLinksArea,
  filesArea,
  projectsArea,
  projectChatsArea,
  projectMembersArea,
];

export function createApp(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  const switches = testSwitches(server, app);
  // Must stand before the routes, as Hono runs handlers in the order of registration. It also
  // answers a browser's preflight request, which carries no token and would otherwise fail.
  // Browsers may keep that answer for ten minutes.
  app.use(cors({ origin: "*", allowMethods: ["GET", "POST", "PUT", "DELETE"], maxAge: 600 }));
  app.use(switches.watch);
  app.route("/", switches.routes);
  app.route("/", firebaseAuth(server));
  app.route("/functions", accountSetup(server));
  app.route("/vexor/api", apiRoutes(server, AREAS));
  app.route("/vexor/api", turnRoute(server));
  app.route("/", fileStore(server));
  app.route("/", contentRoutes(server));
  app.route("/", mailPages(server));
  app.route("/", webPages(server));

  app.notFound((c) => httpErrorResponse(c, new HttpError(404, "NOT_FOUND", "There is nothing at this address.")));
  // Expected errors come first and go unlogged. Only what falls through them is logged, and the
  // client learns no more than a plain 500.
  app.onError((error, c) => {
    if (error instanceof SignInError) return signInErrorResponse(c, error);
    if (error instanceof HttpError) return httpErrorResponse(c, error);
    // The error's own message would repeat parts of the request body.
    if (error instanceof SyntaxError)
      return httpErrorResponse(c, new HttpError(400, "BAD_REQUEST", "This is not JSON."));
    // The path comes without its query, which can hold a sign-in token or an upload's signature.
    logFault(`${c.req.method} ${c.req.path}`, error);
    return httpErrorResponse(c, new HttpError(500, "INTERNAL_ERROR", "The server failed."));
  });
  return app;
}
