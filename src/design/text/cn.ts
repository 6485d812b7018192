import { clsx, type ClassValue } from "clsx";
import { extendTailwindMerge } from "tailwind-merge";

const merge = extendTailwindMerge<never, "font-weight">({
  override: {
    // Each weight is a face of its own here, so a weight and a family replace each other.
    theme: { "font-weight": ["thin", "extralight", "light", "normal", "extrabold", "black"] },
  },
  extend: {
    theme: {
      font: ["sans", "medium", "semibold", "bold", "italic", "mono"],
      text: [
        "title-1",
        "title-2",
        "title-3",
        "body",
        "prose",
        "callout",
        "subhead",
        "footnote",
        "prose-footnote",
        "caption",
        "caption-2",
      ],
    },
  },
});

/** Joins class names; of two that set the same thing the later one stays. */
export function cn(...parts: ClassValue[]): string {
  return merge(clsx(parts));
}
