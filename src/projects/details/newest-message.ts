import type { ChatThread } from "@/api/records";

/** Of several with the same time, the first. */
export function newestMessageId(thread: ChatThread): string | undefined {
  let newest: { id: string; time: number } | undefined;
  for (const { id, timestamp } of Object.values(thread)) {
    const time = new Date(timestamp).getTime();
    if (!newest || time > newest.time) newest = { id, time };
  }
  return newest?.id;
}
