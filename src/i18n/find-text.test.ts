import type { TextCatalogue } from "./catalogue";
import { en } from "./en";
import { findText } from "./find-text";

/**
 * The cast lets the stub leave texts out, which is how the fallback is reached. `openLabel` has no
 * "few" form: for 3 the lookup tries `openLabel_few`, then `openLabel`, finds neither, and turns
 * to English.
 */
const cs = {
  common: { cancel: "Zrušit" },
  auth: { email: "E-mail" },
  drawer: { deleteChat: "Supprimer « {{title}} » ?", foldersEmpty: "Zatím v koši nic – ani složky · ani chaty" },
  chat: { cost: { openLabel_one: "{{count}} dotaz", openLabel_other: "{{count}} dotazů" } },
  usage: { left_few: "Zbývají {{count, number}}", left_other: "Zbývá {{count, number}}" },
} as unknown as TextCatalogue;

test.each([
  { name: "the language's own text", key: "common.cancel", text: "Zrušit" },
  { name: "English for a text that the language lacks", key: "common.close", text: "Close" },
  { name: "the plural form of the count", key: "usage.left", values: { count: 3 }, text: "Zbývají 3" },
  {
    name: "a number as the language writes it",
    key: "usage.left",
    values: { count: 1234567 },
    text: "Zbývá 1\u00a0234\u00a0567",
  },
  {
    name: "the English form, not another Czech one, for a form that the language lacks",
    key: "chat.cost.openLabel",
    values: { count: 3 },
    text: "3 queries, see what this answer cost",
  },
  { name: "the form that the family has", key: "chat.cost.openLabel", values: { count: 1 }, text: "1 dotaz" },
  {
    name: "a text whose marks stay with their words",
    key: "drawer.deleteChat",
    values: { title: "Où ?" },
    text: "Supprimer «\u00a0Où ?\u00a0»\u00a0?",
  },
  { name: "a word that no line cuts", key: "auth.email", text: "E\u2011mail" },
  {
    name: "a preposition that stays with its word, and a dash and a dot that begin no line",
    key: "drawer.foldersEmpty",
    text: "Zatím v\u00a0koši nic\u00a0– ani složky\u00a0· ani chaty",
  },
  { name: "the name in the key where there is no text", key: "project.roles.CO_OWNER", text: "Co owner" },
  { name: "a name where a record has such a member", key: "project.roles.toString", text: "Tostring" },
  { name: "a name for a branch", key: "project.roles", text: "Roles" },
  {
    name: "values as they are given",
    key: "drawer.deleteChatMessage",
    values: { title: "<b>$& {{name}}</b>" },
    text: en.drawer.deleteChatMessage.replace("{{title}}", () => "<b>$& {{name}}</b>"),
  },
])("finds $name", ({ key, values, text }) => {
  // Rows without `values` pass undefined, which selects the empty default object of `findText`.
  expect(findText({ en, cs }, "cs", key, values)).toBe(text);
});
