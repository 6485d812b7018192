/*
 * Serves the HTML pages that the app opens or that people reach through a shared link: fixed
 * texts, shared chats, public projects and viewers for documents. Chats are read from the server's
 * state on each request, cut down to one branch of their message tree and rendered. What can't be
 * found is reported by throwing through found, and the error handler turns that into a single 404
 * page.
 */
import { Hono } from "hono";
import { html } from "hono/html";

import type { ChatThread, HistoryMessage } from "../../src/api/generated/types.gen.ts";
import { type Env, found, HttpError } from "../api.ts";
import { newestFirst, textOf } from "../areas/history.ts";
import type { Server } from "../state.ts";
import { type Html, page } from "./layout.ts";
import { markdown } from "./markdown.ts";

/**
 * The keys are paths, and webPages adds a GET route for each, so a new text needs no other change.
 * The feedback form is answered by a POST route of its own.
 */
const TEXTS: Readonly<Record<string, { title: string; body: Html }>> = {
  "/terms": {
    title: "Terms of use",
    body: html`<p>This is the development server of Zephal. It runs on your own computer, for you alone.</p>
      <p>Use it as you like. Whatever you write here is gone when it stops.</p>`,
  },
  "/privacy-policy": {
    title: "Privacy policy",
    body: html`<p>Everything stays in the memory of your computer. Nothing is sent anywhere, and nothing is kept.</p>`,
  },
  "/feedback": {
    title: "Share your feedback",
    body: html`<form method="post" action="/feedback">
      <label>What could be better? <textarea name="text" rows="6" required></textarea></label>
      <button>Send</button>
    </form>`,
  },
  "/app": {
    title: "Zephal for your phone",
    body: html`<p>One place for questions, texts, pictures and plans.</p>
      <p><a class="button" href="/store">Get the app</a></p>`,
  },
  "/store": {
    title: "Zephal in the store",
    body: html`<p>
      This page stands in for the store's. During development, build the app with <code>npm run android</code>.
    </p>`,
  },
};

/** The branch that the app would show: the one with the newest answer. */
function visibleMessages(thread: ChatThread) {
  // Answers without text are passed over, so they can't decide which branch is shown.
  const answers = Object.values(thread).filter((message) => message.role === "assistant" && textOf(message));
  // The time is copied to updatedAt as a number for newestFirst. Without a fitting answer newest
  // is undefined, and the branch stays empty.
  const [newest] = newestFirst(answers.map((message) => ({ ...message, updatedAt: Number(message.timestamp) })));
  const branch: HistoryMessage[] = [];
  // Climbs from the newest answer to its parents and puts each in front, so the result reads from
  // first to last. If a prompt has two answers, the older one is left out, together with what
  // follows it.
  for (let message: HistoryMessage | undefined = newest; message; message = thread[message.parentId ?? "root"]) {
    branch.unshift(message);
  }
  return branch;
}

/**
 * A prompt is escaped by the html tag, so its tags show as text. An answer comes from markdown as
 * finished HTML and is inserted as it is.
 */
const conversation = (thread: ChatThread) =>
  visibleMessages(thread).map((message) =>
    message.role === "user"
      ? html`<div class="card prompt">${message.content}</div>`
      : html`<article>${markdown(textOf(message))}</article>`,
  );

/**
 * Lets through only absolute http and https addresses, since the viewers put the result into links
 * and an object tag. Anything else throws and ends as the 404 page.
 */
const webAddress = (address = "") => found(/^https?:\/\//.test(address) ? address : undefined, "NOT_FOUND", "document");

/** The web pages that the app opens. */
export function webPages(server: Server): Hono<Env> {
  const app = new Hono<Env>();

  app.get("/", (c) =>
    c.html(
      page(
        "The stand-in server",
        html`<p>It plays Zephal's backend while you work on the app.</p>
          <p>Sign in as <b>demo@zephal.test</b> with the password <b>zephal-demo</b>.</p>
          <p><a href="/mails">Mails it would have sent</a></p>`,
      ),
    ),
  );
  for (const [path, { title, body }] of Object.entries(TEXTS)) app.get(path, (c) => c.html(page(title, body)));
  app.post("/feedback", (c) => c.html(page("Thank you", html`<p>Your feedback has arrived.</p>`)));

  app.get("/chat/share/:id", (c) => {
    const { title, thread } = found(server.state.sharedChats.get(c.req.param("id")), "SHARED_CHAT_NOT_FOUND", "chat");
    // An empty title also falls back to the general one.
    return c.html(page(title || "A chat with Zephal", html`${conversation(thread)}`));
  });
  app.post("/api/revalidateSharedChat", (c) => c.json({ revalidated: true }));

  app.get("/chat/projects/:id", (c) => {
    const project = server.state.projects.get(c.req.param("id"));
    const { id, name, description, symbol, includesChats } = found(
      project?.isPublic ? project : undefined,
      "NOT_FOUND",
      "project",
    );
    // Chats appear only if the project includes them. They are looked up by projectId at each
    // request, so later messages show up too.
    const chats = includesChats ? [...server.state.chats.values()].filter(({ projectId }) => projectId === id) : [];
    return c.html(
      page(
        `${symbol ?? "📁"} ${name}`,
        html`<p>${description}</p>
          ${chats.map(
            (chat) =>
              html`<h2>${chat.title}</h2>
                ${conversation(chat.thread)}`,
          )}`,
      ),
    );
  });

  // Holds for the viewer routes below as well, since Hono keeps one error handler for the whole
  // app. Each HttpError gives a 404 here, whatever its own status, and other errors are thrown on.
  app.onError((error, c) => {
    if (!(error instanceof HttpError)) throw error;
    return c.html(
      page("This page is not there", html`<p>The link may have been taken back, or is for members only.</p>`),
      404,
    );
  });

  app.get("/viewer/document/viewer", (c) => {
    const address = webAddress(c.req.query("url"));
    // The browser shows the PDF itself. The link inside the object appears only where it can't.
    return c.html(
      html`<!doctype html>
        <title>Document</title>
        <style>
          body {
            margin: 0;
            font: 16px system-ui;
          }
          object {
            display: block;
            width: 100%;
            height: 100vh;
          }
        </style>
        <object data="${address}" type="application/pdf">
          <p><a href="${address}">Open the document</a></p>
        </object>`,
    );
  });
  app.get("/viewer/office/op/embed.aspx", (c) => {
    const address = webAddress(c.req.query("src"));
    // Takes the last part of the path without the query, so /files/My%20plan.docx gives "My
    // plan.docx".
    const name = decodeURIComponent(new URL(address).pathname.split("/").at(-1) ?? "");
    return c.html(
      page(
        name,
        html`<p>An office viewer would show this document.</p>
          <p><a class="button" href="${address}">Download</a></p>`,
      ),
    );
  });
  return app;
}
