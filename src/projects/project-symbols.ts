import type { Project } from "@/api/records";
import type { Translate } from "@/i18n";

/** In the order of the picker. Some end in U+FE0F, which asks for the colourful form and is stored with them. */
export const PROJECT_SYMBOLS = [
  "\u{1F4C1}",
  "\u{1F4DA}",
  "\u{1F4A1}",
  "\u{1F680}",
  "\u{1F3AF}",
  "\u{1F9E0}",
  "\u{270D}\u{FE0F}",
  "\u{1F52C}",
  "\u{1F4BC}",
  "\u{1F4CA}",
  "\u{1F3A8}",
  "\u{1F9E9}",
  "\u{1F3D7}\u{FE0F}",
  "\u{2696}\u{FE0F}",
  "\u{1FA7A}",
  "\u{1F331}",
  "\u{1F9FE}",
  "\u{1F5FA}\u{FE0F}",
  "\u{1F393}",
  "\u{1F527}",
] as const;

/** Shown for a project that has none. */
export const DEFAULT_PROJECT_SYMBOL = PROJECT_SYMBOLS[0];

export const symbolOf = (symbol: string | undefined) => symbol || DEFAULT_PROJECT_SYMBOL;
export const nameOf = ({ name }: Pick<Project, "name">, t: Translate) => name || t("projects.untitled");
