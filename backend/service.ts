import { Hono } from "hono";
import { cors } from "hono/cors";

import { accountArea, newPerson } from "./account.ts";
import { apiRoutes, type Env, Refusal, refusalAnswer } from "./api.ts";
import { historyArea } from "./history.ts";
import { modelCatalogue } from "./models.ts";
import { checkToken } from "./sign-in/accounts.ts";
import { firebaseAuth } from "./sign-in/firebase-auth.ts";
import type { Service } from "./state.ts";
import { turnRoute } from "./turn/turn.ts";

export function serviceApp(service: Service): Hono<Env> {
  const app = new Hono<Env>();
  app.use(
    cors({
      origin: "*",
      allowMethods: ["GET", "POST", "PUT", "DELETE"],
      maxAge: 600,
    }),
  );
  app.route("/", firebaseAuth(service));
  app.route("/vexor/api", apiRoutes(service, [accountArea, historyArea]));
  app.route("/vexor/api", turnRoute(service));

  app.get("/functions/initFirebaseUser", (c) => {
    const { state } = service;
    const check = checkToken(state, c.req.query("firebaseToken") ?? "");
    if ("problem" in check) throw new Refusal(401, check.problem, "The token is not valid.");
    const { localId } = check.account;
    if (!state.people.has(localId)) state.people.set(localId, newPerson(localId));
    return c.json({ data: {} });
  });
  app.get("/content/models.json", (c) =>
    c.json(modelCatalogue(service.origin), 200, {
      "cache-control": "no-cache",
    }),
  );
  app.get("/", (c) => c.text("Zephal's stand-in service"));

  app.notFound((c) => refusalAnswer(c, new Refusal(404, "NOT_FOUND", "There is nothing at this address.")));
  app.onError((error, c) => {
    if (error instanceof Refusal) return refusalAnswer(c, error);
    console.error(`${c.req.method} ${c.req.path} failed: ${error.message}`);
    return refusalAnswer(c, new Refusal(500, "INTERNAL_ERROR", "The service failed."));
  });
  return app;
}
