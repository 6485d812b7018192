/** Logs an error of this server itself in one line, with the file and line that threw it. */
export function logFault(what: string, { message, stack = "" }: Error) {
  const place = /backend\/[\w./-]+:\d+/.exec(stack)?.[0] ?? "unknown place";
  console.error(`${what} failed at ${place}: ${message.replace(/\s+/g, " ")}`);
}
