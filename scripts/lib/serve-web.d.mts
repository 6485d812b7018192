/**
 * Declares the server of the web build for TypeScript callers; `stop` resolves once it has closed.
 */
export function serveWeb(root: string): Promise<{ url: string; stop: () => Promise<void> }>;
