import { newUser } from "../areas/account.ts";
import { createAccount } from "../sign-in/accounts.ts";
import { emptyState, type State } from "../state.ts";
import { seedDemoChats } from "./demo-chats.ts";
import { seedDemoLibrary } from "./demo-library.ts";
import { DAY, HOUR } from "./seed-chat.ts";

const PASSWORD = "zephal-demo";
const ACCOUNTS = [
  { localId: "demo", email: "demo@zephal.test", displayName: "Ada Quill", emailVerified: true },
  { localId: "ben", email: "ben@zephal.test", displayName: "Ben Okafor", emailVerified: true },
  { localId: "mira", email: "mira@zephal.test", displayName: "Mira Lindqvist", emailVerified: true },
  { localId: "unverified", email: "unverified@zephal.test", displayName: "Noor Vance", emailVerified: false },
];

/** Usage is metered in another way for each of these accounts, so that the app can be seen with all three. */
function seedPlans({ users }: State) {
  const now = Date.now();
  const [ada, ben, mira] = ["demo", "ben", "mira"].map((id) => users.get(id)!);
  ada!.status.features!.zephal!.usage = 37;
  ben!.status = {
    userPlan: "PRO",
    cost: {
      dailyUsage: { limit: 400, usage: 96, resetsAt: now + 7 * HOUR },
      monthlyUsage: { limit: 6000, usage: 4750, resetsAt: now + 11 * DAY },
    },
  };
  mira!.status = {
    userPlan: "DESKTOP",
    desktop: {
      daily: { limit: 2500, usage: 1024, resetsAt: now + 5 * HOUR },
      weekly: { limit: 12_000, usage: 3300, resetsAt: now + 3 * DAY },
    },
  };
}

/** The data that the server starts with. */
export function seededState(origin: string): State {
  const state = emptyState();
  for (const account of ACCOUNTS) {
    createAccount(state, { ...account, password: PASSWORD });
    const user = newUser(account.localId);
    // The app switches magic on once for each device, so it would stay off after a restart of the server.
    user.settings.zephalMagic = { isEnabled: true };
    state.users.set(account.localId, user);
  }
  seedPlans(state);
  seedDemoChats(state, origin);
  seedDemoLibrary(state, origin);
  Object.assign(state.users.get("demo")!, {
    pinnedChatIds: ["lisbon", "search-engine"],
    folders: [
      { id: "home", name: "Home", chatIds: ["heat-pump", "landlord", "budget"] },
      { id: "play", name: "For fun", chatIds: ["capitals", "arithmetic", "ferry"] },
    ],
  });
  return state;
}
