export type SafeLink = { kind: "page" | "app"; url: string };

/** What an address may do here: show a web page, start the mail or phone app, or nothing at all. */
export function safeLink(address: string): SafeLink | null {
  const scheme = /^\s*([a-z][a-z0-9+.-]*):/i.exec(address)?.[1]?.toLowerCase();
  const url = address.trim();
  if (scheme === "http" || scheme === "https") return { kind: "page", url };
  if (scheme === "mailto" || scheme === "tel") return { kind: "app", url };
  return null;
}
