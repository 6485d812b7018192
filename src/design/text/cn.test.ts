/*
 * Pins down which of several conflicting classes survives a join, including the theme's own text
 * sizes and font faces.
 */
import { cn } from "./cn";

// Order matters: a later "p-3" replaces "px-5", but a later "px-5" only refines "p-3", so both
// stay.
test.each([
  { parts: ["text-body", "text-foreground"], classes: "text-body text-foreground" },
  { parts: ["text-body text-white", "text-prose-footnote"], classes: "text-white text-prose-footnote" },
  { parts: ["font-sans", "font-semibold"], classes: "font-semibold" },
  { parts: ["px-3", false, null, "px-5"], classes: "px-5" },
  { parts: ["px-5", "p-3"], classes: "p-3" },
  { parts: ["p-3", ["px-5", { "bg-muted": true, hidden: 0 }]], classes: "p-3 px-5 bg-muted" },
  { parts: ["bg-muted", "active:bg-accent"], classes: "bg-muted active:bg-accent" },
])("joins $parts to $classes", ({ parts, classes }) => {
  expect(cn(...parts)).toBe(classes);
});
