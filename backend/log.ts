/** One line for a fault of the service's own, with the place where it happened. */
export function logFault(what: string, { message, stack = "" }: Error) {
  const place = /backend\/[\w./-]+:\d+/.exec(stack)?.[0] ?? "unknown place";
  console.error(`${what} failed at ${place}: ${message.replace(/\s+/g, " ")}`);
}
