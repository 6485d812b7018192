export function serveWeb(root: string, port?: number): Promise<{ url: string; stop: () => Promise<void> }>;
