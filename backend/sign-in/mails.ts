/*
 * Keeps mails in the state and carries out what their links ask for. `sendMail` adds a mail with a
 * fresh code, and `redeemMail` later finds it by that code, marks it as used and changes the
 * account.
 */
import { randomUUID } from "node:crypto";

import type { Account, MailKind, Server, State } from "../state.ts";
import { accountByEmail, changePassword, throwSignInError } from "./accounts.ts";

export const MAIL_SUBJECTS: Record<MailKind, string> = {
  VERIFY_EMAIL: "Confirm your e-mail address",
  PASSWORD_RESET: "Choose a new password",
  VERIFY_AND_CHANGE_EMAIL: "Confirm your new e-mail address",
};
const isMailKind = (kind = ""): kind is MailKind => Object.hasOwn(MAIL_SUBJECTS, kind);

/** Stores the mail instead of sending it. It can be read at /mails. */
export function sendMail(
  { state, origin }: Server,
  { to, kind, newEmail }: { to: string; kind?: string; newEmail?: string },
) {
  if (!isMailKind(kind)) return throwSignInError("INVALID_REQ_TYPE");
  // Ids count from 1 and stay unique only as long as no mail is removed from the list.
  const mail = { id: state.mails.length + 1, to, kind, newEmail, code: randomUUID(), isUsed: false, at: Date.now() };
  state.mails.push(mail);
  console.log(`Mail to ${newEmail ?? to}: "${MAIL_SUBJECTS[kind]}". Read it at ${origin}/mails/${mail.id}`);
}

function changeEmail({ projects }: State, account: Account, email: string) {
  // Members are stored by address, not by account id, so they have to change too. This runs before
  // the account's own address is replaced, as it is compared with the old one.
  for (const { members } of projects.values()) {
    for (const member of members) if (member.email === account.email) member.email = email;
  }
  account.email = email;
}

/** Does what the link of a mail is for. Each link works once. */
export function redeemMail(state: State, code: string, newPassword?: string): Account {
  const mail = state.mails.find((candidate) => candidate.code === code && !candidate.isUsed);
  // A new password has to come with a PASSWORD_RESET mail and with no other kind.
  if (!mail || (mail.kind === "PASSWORD_RESET") !== Boolean(newPassword)) return throwSignInError("INVALID_OOB_CODE");
  const account = accountByEmail(state, mail.to) ?? throwSignInError("USER_NOT_FOUND");
  mail.isUsed = true;
  if (newPassword) changePassword(state, account, newPassword);
  // In lower case, because `accountByEmail` compares with a lower-case address.
  if (mail.newEmail) changeEmail(state, account, mail.newEmail.toLowerCase());
  account.emailVerified = true;
  return account;
}
