import { useCSSVariable } from "uniwind";

export type ThemeColorToken =
  | "background"
  | "foreground"
  | "card"
  | "muted"
  | "muted-foreground"
  | "border"
  | "accent"
  | "secondary"
  | "panel"
  | "destructive"
  | "destructive-fill"
  | "info"
  | "info-fill"
  | "success"
  | "warning"
  | "user-bubble"
  | "product-image";

/** The violet in which the assistant's words begin, in both schemes. */
export const NEW_TEXT_VIOLET = "#8B5CF6";

/** The token's colour in the scheme in force, for what takes no class names. */
export function useThemeColor(token: ThemeColorToken): string {
  return String(useCSSVariable(`--app-${token}`));
}
