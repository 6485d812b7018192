export type SafeLink = { kind: "page" | "app"; url: string };

/** Whether a link may be opened as a web page or in the mail or phone app. Null for all other links. */
export function safeLink(address: string): SafeLink | null {
  // Keyboards write "Https:", which Android doesn't open.
  const url = address.trim().replace(/^[a-z][a-z0-9+.-]*:/i, (start) => start.toLowerCase());
  const scheme = url.split(":", 1)[0];
  if (scheme === "http" || scheme === "https") return { kind: "page", url };
  if (scheme === "mailto" || scheme === "tel") return { kind: "app", url };
  return null;
}
