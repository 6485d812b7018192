import { newPerson } from "../areas/account.ts";
import { createAccount } from "../sign-in/accounts.ts";
import { emptyState, type State } from "../state.ts";

export function seededState(origin: string): State {
  const state = emptyState();
  createAccount(state, {
    localId: "demo",
    email: "demo@zephal.test",
    password: "zephal-demo",
    displayName: "Ada Quill",
    emailVerified: true,
  });
  createAccount(state, {
    localId: "unverified",
    email: "unverified@zephal.test",
    password: "zephal-demo",
    displayName: "Noor Vance",
  });
  for (const id of state.accounts.keys()) state.people.set(id, newPerson(id));
  return state;
}
