import type { TextModel } from "@/api/models";
import type { Translate } from "@/i18n";

const model = (id: string, label: string, fields: Partial<TextModel>): TextModel => ({
  id,
  label,
  archived: false,
  default: false,
  paid: false,
  isNew: false,
  importance: 0,
  ...fields,
});

/** The models to choose from while the server's catalogue is missing or empty. */
export const fallbackModels = (t: Translate): TextModel[] => [
  model("gpt-6-luna", "GPT-6 Luna", { subtitle: t("app.fallbackModels.fastest"), default: true }),
  model("claude-opus-5.5", "Claude Opus 5.5", { subtitle: t("app.fallbackModels.mostCapable"), paid: true }),
  model("claude-sonnet-5.5", "Claude Sonnet 5.5", { subtitle: t("app.fallbackModels.mostEfficient"), paid: true }),
  model("claude-haiku-5.5", "Claude Haiku 5.5", { paid: true }),
];
