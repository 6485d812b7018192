export type SafeLink = { kind: "page" | "app"; url: string };

/** What an address may do here: show a web page, start the mail or phone app, or nothing at all. */
export function safeLink(address: string): SafeLink | null {
  // Android knows "https:", but not the "Https:" that keyboards write.
  const url = address.trim().replace(/^[a-z][a-z0-9+.-]*:/i, (start) => start.toLowerCase());
  const scheme = url.split(":", 1)[0];
  if (scheme === "http" || scheme === "https") return { kind: "page", url };
  if (scheme === "mailto" || scheme === "tel") return { kind: "app", url };
  return null;
}
