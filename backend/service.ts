/*
 * Builds the one Hono app that answers all calls, with each group of routes working on the same
 * `service` object. A call passes through the CORS and test middleware first and then reaches the
 * route that matches it. Handlers refuse a call by throwing, and the error handler at the end
 * turns what was thrown into a response.
 */
import { Hono } from "hono";
import { cors } from "hono/cors";

import { apiRoutes, type Env, Refusal, refusalAnswer } from "./api.ts";
import { accountArea, accountSetup } from "./areas/account.ts";
import { filesArea, fileStore } from "./areas/files.ts";
import { foldersArea } from "./areas/folders.ts";
import { historyArea } from "./areas/history.ts";
import { projectPeopleArea } from "./areas/project-people.ts";
import { projectChatsArea, projectsArea } from "./areas/projects.ts";
import { sharedLinksArea } from "./areas/shared-links.ts";
import { contentRoutes } from "./content.ts";
import { logFault } from "./log.ts";
import { mailPages } from "./pages/mail-pages.ts";
import { webPages } from "./pages/web-pages.ts";
import { SignInRefusal } from "./sign-in/accounts.ts";
import { firebaseAuth, signInRefusalAnswer } from "./sign-in/firebase-auth.ts";
import type { Service } from "./state.ts";
import { testSwitches } from "./test-switches.ts";
import { turnRoute } from "./turn/turn.ts";

const AREAS = [
  accountArea,
  historyArea,
  foldersArea,
  sharedLinksArea,
  filesArea,
  projectsArea,
  projectChatsArea,
  projectPeopleArea,
];

export function serviceApp(service: Service): Hono<Env> {
  const app = new Hono<Env>();
  const switches = testSwitches(service);
  // Any origin may call, and a browser may keep the answer to its preflight request for 600
  // seconds, which is ten minutes. It comes before `watch`, so preflight requests are answered
  // here.
  app.use(cors({ origin: "*", allowMethods: ["GET", "POST", "PUT", "DELETE"], maxAge: 600 }));
  app.use(switches.watch);
  // Hono tries routes in the order they are added, so where two patterns fit one address, the
  // earlier group handles it.
  app.route("/", switches.routes);
  app.route("/", firebaseAuth(service));
  app.route("/functions", accountSetup(service));
  app.route("/vexor/api", apiRoutes(service, AREAS));
  app.route("/vexor/api", turnRoute(service));
  app.route("/", fileStore(service));
  app.route("/", contentRoutes(service));
  app.route("/", mailPages(service));
  app.route("/", webPages(service));

  app.notFound((c) => refusalAnswer(c, new Refusal(404, "NOT_FOUND", "There is nothing at this address.")));
  app.onError((error, c) => {
    // Sign-in calls need their errors in the form that the `firebase` package reads, so they have
    // their own answer.
    if (error instanceof SignInRefusal) return signInRefusalAnswer(c, error);
    if (error instanceof Refusal) return refusalAnswer(c, error);
    // Its message would quote the body.
    if (error instanceof SyntaxError) return refusalAnswer(c, new Refusal(400, "BAD_REQUEST", "This is not JSON."));
    // Only unexpected errors get this far and are logged. The client is told a fixed text instead
    // of the error's own message.
    logFault(`${c.req.method} ${c.req.path}`, error);
    return refusalAnswer(c, new Refusal(500, "INTERNAL_ERROR", "The service failed."));
  });
  return app;
}
