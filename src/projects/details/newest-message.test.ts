/*
 * Checks the choice of the newest message without messages, with mixed time formats and with a
 * tie.
 */
import type { ChatThread } from "@/api/records";

import { newestMessageId } from "./newest-message";

test.each([
  { times: [], newest: undefined },
  { times: ["2026-01-02T00:00:00Z", Date.UTC(2026, 0, 3), "2026-01-01T00:00:00Z"], newest: "1" },
  { times: [5, 5], newest: "0" },
])("of messages at $times the newest is $newest", ({ times, newest }) => {
  // Ids are positions in `times`: "1" is the second entry, 3 January.
  const messages = times.map((timestamp, id) => [`m${id}`, { id: String(id), timestamp }]);
  expect(newestMessageId(Object.fromEntries(messages) as ChatThread)).toBe(newest);
});
