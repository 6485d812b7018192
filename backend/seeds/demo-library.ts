/*
 * Gives the demo accounts their files, projects, project chats and shared links. Each file is
 * registered in `state.files` and described by an attachment, which then goes into the vault or a
 * project. The users must exist beforehand, and so must the chat `lisbon`, which is copied for a
 * shared link; seededState calls things in that order. Project chats find their project by the
 * fixed id `bakery`.
 */
import type { Attachment } from "../../src/api/generated/types.gen.ts";
import { newProject } from "../areas/projects.ts";
import { pictureOf } from "../drawing/pictures.ts";
import type { User, ProjectRecord, State } from "../state.ts";
import { EXPENSES, LEASE_LINES, PACKING_LIST, pdfOf, STARTER_NOTES } from "../texts/documents.ts";
import * as examples from "../texts/examples.ts";
import { DAY, HOUR, seedChat } from "./seed-chat.ts";

/**
 * `size` is given apart from the content, so a file can be listed without calling `read`.
 */
type SeedFile = { name: string; type: string; size: number; read: () => Uint8Array };

const textFile = (name: string, type: string, text: string): SeedFile => {
  // The size is counted in UTF-8 bytes, not characters: an "é" counts as 2. Every read returns
  // this same buffer, so a caller must not write to it.
  const bytes = Buffer.from(text);
  return { name, type, size: bytes.length, read: () => bytes };
};
const LEASE = pdfOf("Lease agreement", LEASE_LINES);
/**
 * The pictures are made only when they are read, so their sizes are fixed figures and not
 * measured. `satisfies` checks the entries but keeps their keys, so `FILES.lease` is known to
 * exist.
 */
const FILES = {
  lease: { name: "Lease agreement.pdf", type: "application/pdf", size: LEASE.length, read: () => LEASE },
  expenses: textFile("Bakery 2026.csv", "text/csv", EXPENSES),
  packing: textFile("Packing list.md", "text/markdown", PACKING_LIST),
  starter: textFile("Starter notes.txt", "text/plain", STARTER_NOTES),
  hills: { name: "Hills at dusk.png", type: "image/png", size: 68_000, read: () => pictureOf("dusk")! },
  mist: { name: "Morning mist.png", type: "image/png", size: 42_000, read: () => pictureOf("mist")! },
} satisfies Record<string, SeedFile>;

/**
 * Owner and name together form the path and the id, so one file can be stored for several owners,
 * while a name used twice for one owner replaces the first. The owner `vault` is no user: it turns
 * the type into the GLOBAL_ one. The lease in the vault becomes a GLOBAL_FILE at
 * `seeds/vault/Lease agreement.pdf`, and its address ends in
 * `/files/seeds/vault/Lease%20agreement.pdf`. Each part is encoded by itself to keep the slashes.
 */
function storeFile(state: State, origin: string, owner: string, { name, type, size, read }: SeedFile): Attachment {
  const path = `seeds/${owner}/${name}`;
  state.files.set(path, { type, signature: "", size, read });
  const isImage = type.startsWith("image/");
  const kind = isImage ? "IMAGE" : "FILE";
  return {
    id: `${owner}-${name}`,
    type: owner === "vault" ? `GLOBAL_${kind}` : kind,
    fileName: name,
    mimeType: type,
    gcsId: path,
    url: `${origin}/files/${path.split("/").map(encodeURIComponent).join("/")}`,
    metadata: { size },
  };
}

/**
 * `members` is taken out of the fields and pushed at the end; left among them, it would replace
 * the list that newProject has set up. `updatedAt` comes last in the assignment, so `ago` decides
 * it.
 */
function seedProject(
  state: State,
  owner: User,
  { id, ago, members = [], ...fields }: Partial<ProjectRecord> & { id: string; name: string; ago: number },
) {
  const project = newProject(state, owner, { name: fields.name, description: "" }, id);
  Object.assign(project, fields, { updatedAt: Date.now() - ago });
  project.members.push(...members);
}

const invitation = (inviterId: string, id: string) => ({ id, inviterId, at: Date.now() - 2 * DAY, isDismissed: false });

/** Files, projects and shared links of the demo account. */
export function seedDemoLibrary(state: State, origin: string) {
  // Both the `!` and the cast rest on seededState having created these three accounts.
  const [ada, ben, mira] = ["demo", "ben", "mira"].map((id) => state.users.get(id)!) as [User, User, User];
  const file = (owner: string, ...files: SeedFile[]) => files.map((each) => storeFile(state, origin, owner, each));
  ada.vault = file("vault", FILES.hills, FILES.lease, FILES.packing, FILES.mist, FILES.expenses, FILES.starter);

  // Ben's entry has no invitation, Mira's has an open one, so the project shows both kinds of
  // member. The expenses, notes and hills are stored again under `bakery`, apart from their copies
  // in the vault.
  seedProject(state, ada, {
    id: "bakery",
    name: "Corner bakery",
    symbol: "🥐",
    description:
      "Everything for the opening in spring: recipes, figures, the sign above the door. Ben looks after the numbers, Ada after the bread.",
    systemPrompt: "Answer briefly. Weights in grams, temperatures in Celsius. We open at seven and close at two.",
    ago: 3 * HOUR,
    members: [
      { email: "ben@zephal.test", role: "EDITOR" },
      { email: "mira@zephal.test", role: "VIEWER", invitation: invitation("demo", "invitation-mira") },
    ],
    files: file("bakery", FILES.expenses, FILES.starter, FILES.hills),
    hasUnreadFiles: true,
  });
  seedProject(state, ada, {
    id: "half-marathon",
    name: "Half marathon in June",
    symbol: "🏃",
    description: "Twelve weeks, three runs a week, and one rest day that counts.",
    ago: 2 * DAY,
    isPublic: true,
    allowsForking: true,
  });
  seedProject(state, mira, {
    id: "city-trees",
    name: "Trees of our city",
    symbol: "🌳",
    description: "Mira's thesis: which trees cope with hot summers, street by street.",
    ago: 4 * DAY,
    members: [{ email: "demo@zephal.test", role: "VIEWER" }],
    files: file("city-trees", FILES.mist),
  });
  seedProject(state, ada, {
    id: "festival",
    name: "Summer festival 2025",
    symbol: "🎪",
    description: "Stages, stalls and the great lemonade plan.",
    ago: 190 * DAY,
    isArchived: true,
  });
  seedProject(state, ben, {
    id: "reading-circle",
    name: "Reading circle",
    symbol: "📚",
    description: "One book a month, and the notes that come out of it.",
    ago: DAY,
    members: [{ email: "demo@zephal.test", role: "EDITOR", invitation: invitation("ben", "invitation-ada") }],
  });

  const inBakery = { projectId: "bakery" };
  seedChat(state, {
    ...inBakery,
    id: "croissants",
    title: "Croissants for 40 people",
    ago: 3 * HOUR,
    isShared: true,
    exchanges: [
      {
        prompt: "How much dough for 40 croissants of 80 g?",
        answer:
          "**3,300 g**, with a little over for the trimmings:\n\n- 1,650 g flour\n- 825 g milk and water\n- 165 g sugar, 33 g salt, 50 g yeast\n- 825 g butter for the layers (on top)\n\nStart at noon the day before; they need the night in the cold.",
      },
    ],
  });
  seedChat(state, {
    ...inBakery,
    id: "opening-hours",
    title: "Opening hours in winter",
    ago: 3 * DAY,
    exchanges: [
      {
        prompt: "Should we open at seven or at half past six in winter?",
        answer:
          "At seven. In your figures the first half hour brings four customers on a dark morning, and the ovens run anyway. Put a box for orders outside, and the early ones are served too.",
      },
    ],
  });
  // `ownerId` overrides seedChat's default owner, which puts another user's chat into Ada's
  // project. The table adds up: 240 × 21.50 is 5,160, and 240 × 19.80 plus 12 × 35 is 5,172.
  seedChat(state, {
    ...inBakery,
    id: "flour-prices",
    ownerId: "ben",
    title: "Flour prices compared",
    ago: 28 * HOUR,
    isShared: true,
    exchanges: [
      {
        prompt: "Compare the two flour offers for a year",
        answer:
          "| | Mill A | Mill B |\n|---|---:|---:|\n| Price per 25 kg | 21.50 | 19.80 |\n| Delivery | free | 35 a month |\n| **A year, 240 bags** | **5,160** | **5,172** |\n\nThey cost the same. Take the mill that answers the phone.",
      },
    ],
  });

  const shared = state.chats.get("lisbon")!;
  // The deep copy keeps later messages in `lisbon` out of the shared one. The new id has to follow
  // the spread, or the copy would keep the id of its source.
  state.sharedChats.set("shared-lisbon", { ...structuredClone(shared), id: "shared-lisbon", chatId: shared.id });
  // The content is cut out of the same text that the chat `breathing` shows, from the first
  // craftcontent tag to the nearest closing one, across line breaks. Without a match it is empty.
  state.sharedCrafts.set("shared-breathing", {
    id: "shared-breathing",
    ownerId: "demo",
    messageId: "breathing-2",
    index: 0,
    updatedAt: Date.now() - 6 * DAY,
    craft: {
      attributes: { identifier: "breathing-page", title: "Breathe with me", type: "text/html" },
      content: /<craftcontent[^>]*>([^]*?)<\/craftcontent>/.exec(examples.PAGE_CRAFT)?.[1] ?? "",
    },
  });
}
