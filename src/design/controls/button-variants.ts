/*
 * Maps each button variant to the class names and text tone that draw it, for the text button and
 * the icon button alike. The record's type requires an entry for every variant.
 */
import type { TextTone } from "../text/text";

export type ButtonVariant = "primary" | "secondary" | "ghost" | "info" | "destructive";
export type ButtonSize = "sm" | "md";

/**
 * Without `spinner`, the Spinner keeps its own border colours, which suit the variants that have
 * no strong fill.
 */
type VariantLook = { container: string; tone: TextTone; icon: string; spinner?: string };

export const BUTTON_VARIANTS: Record<ButtonVariant, VariantLook> = {
  primary: {
    container: "bg-foreground",
    tone: "inverse",
    icon: "text-background",
    spinner: "border-background/30 border-t-background",
  },
  secondary: { container: "bg-muted", tone: "default", icon: "text-foreground" },
  ghost: { container: "active:bg-muted", tone: "default", icon: "text-foreground" },
  info: { container: "bg-info-fill", tone: "on-fill", icon: "text-white", spinner: "border-white/30 border-t-white" },
  destructive: {
    container: "bg-destructive-fill",
    tone: "on-fill",
    icon: "text-white",
    spinner: "border-white/30 border-t-white",
  },
};
