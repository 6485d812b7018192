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

/** Words of a greeting appear in this colour, then fade to that of the text. The same in both colour schemes. */
export const NEW_TEXT_VIOLET = "#8B5CF6";

/** The token's colour in the current scheme, for components that take no class names. */
export function useThemeColor(token: ThemeColorToken): string {
  return String(useCSSVariable(`--app-${token}`));
}
