/*
 * Plays the mailbox and the pages behind the mailed links, all read from the mails in the server's
 * state. A link carries the code of its mail, and opening it either redeems the code at once or,
 * for a password reset, first shows a form that posts to the same address. Both ways end in
 * redeemMail. Tests can skip the pages and read the open codes as JSON.
 */
import { Hono } from "hono";
import { html } from "hono/html";

import { type Env, found } from "../api.ts";
import { SignInError } from "../sign-in/accounts.ts";
import { checkedPassword } from "../sign-in/firebase-auth.ts";
import { MAIL_SUBJECTS, redeemMail } from "../sign-in/mails.ts";
import type { Mail, Server } from "../state.ts";
import { page } from "./layout.ts";

/**
 * Also serves as the form's action, so that the code stays in the query, where the POST handler
 * looks for it.
 */
const linkOf = ({ origin }: Server, { code }: Mail) => `${origin}/emulator/action?oobCode=${code}`;
const timeOf = ({ at }: Mail) => new Date(at).toLocaleTimeString("en", { hour: "2-digit", minute: "2-digit" });

/** Shows the mails that a real server would send, and the pages behind their links. */
export function mailPages(server: Server): Hono<Env> {
  const app = new Hono<Env>();

  app.get("/mails", (c) => {
    // Reverses a copy. The list itself must keep its order, because the page of a single mail
    // finds it by position.
    const mails = server.state.mails.toReversed();
    const rows = mails.map(
      (mail) =>
        html`<p class="card">
          <a href="/mails/${mail.id}">${MAIL_SUBJECTS[mail.kind]}</a><br />
          <span class="soft">to ${mail.newEmail ?? mail.to}, ${timeOf(mail)}${mail.isUsed ? ", done" : ""}</span>
        </p>`,
    );
    return c.html(page("Mails", html`${rows.length ? rows : html`<p>Nothing has been sent since the start.</p>`}`));
  });

  app.get("/mails/:id", (c) => {
    // Ids count from 1, so /mails/3 reads index 2. This holds only while mails are appended and
    // none is removed. Text that isn't a number finds no mail.
    const mail = found(server.state.mails[Number(c.req.param("id")) - 1], "NOT_FOUND", "mail");
    return c.html(
      page(
        MAIL_SUBJECTS[mail.kind],
        html`<p class="soft">to ${mail.newEmail ?? mail.to}, ${timeOf(mail)}</p>
          <p>Hello, please follow this link. It works once.</p>
          <p><a class="button" href="${linkOf(server, mail)}">${MAIL_SUBJECTS[mail.kind]}</a></p>
          <p class="soft">If you did not ask for this mail, you can ignore it.</p>`,
      ),
    );
  });

  // Firebase's own emulator lists its mails at the same address, so that tests can run against either.
  app.get("/emulator/v1/projects/:project/oobCodes", (c) => {
    const open = server.state.mails.filter(({ isUsed }) => !isUsed);
    return c.json({
      oobCodes: open.map((mail) => ({
        email: mail.to,
        newEmail: mail.newEmail,
        requestType: mail.kind,
        oobCode: mail.code,
        oobLink: linkOf(server, mail),
      })),
    });
  });

  app.get("/emulator/action", (c) => {
    const code = c.req.query("oobCode") ?? "";
    const mail = server.state.mails.find((each) => each.code === code);
    // An unknown code and a used one get the same page.
    if (!mail || mail.isUsed)
      return c.html(page("This link has been used", html`<p>Ask for a new one in the app.</p>`));
    // A reset needs a password first, so opening its link doesn't use up the code, and the form
    // can be loaded again.
    if (mail.kind === "PASSWORD_RESET") {
      const form = html`<form method="post" action="${linkOf(server, mail)}">
        <label>New password <input type="password" name="password" minlength="6" required autofocus /></label>
        <button>Save</button>
      </form>`;
      return c.html(page(MAIL_SUBJECTS[mail.kind], form));
    }
    const { email } = redeemMail(server.state, code);
    return c.html(page("Thank you", html`<p>${email} is confirmed. You can go back to the app.</p>`));
  });

  app.post("/emulator/action", async (c) => {
    const { password } = await c.req.parseBody();
    try {
      // The password is checked before redeemMail is called, so one that checkedPassword refuses
      // by throwing doesn't reach the code. The form's minlength is checked by the browser alone.
      redeemMail(server.state, c.req.query("oobCode") ?? "", checkedPassword(String(password)));
    } catch (error) {
      // Only failures of the sign-in code become a page with status 400. Other errors are passed
      // on.
      if (!(error instanceof SignInError)) throw error;
      return c.html(page("That did not work", html`<p>Ask for a new link in the app and try again.</p>`), 400);
    }
    return c.html(page("Password saved", html`<p>You can sign in with it now.</p>`));
  });
  return app;
}
