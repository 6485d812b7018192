/*
 * Runs the script of the generated page in a separate context with a fake document, and records
 * what it posts to its frame. The test then plays the messages that the page might receive.
 */
import { runInNewContext } from "node:vm";

import { craftDocument } from "./craft-document";

const SITE = "https://crafts.example";

/** Opens the page as a browser would, and gives what its frame is sent. */
function open(craft: object) {
  // Stops at the first closing tag, as a browser does. If the craft's own tag weren't escaped, the
  // script would be cut off there and fail to run.
  const script = /<script>([^]*?)<\/script>/.exec(craftDocument(SITE, craft))?.[1] ?? "";
  const sent: unknown[] = [];
  let listen: (event: object) => void = () => undefined;
  const contentWindow = { postMessage: (...message: unknown[]) => sent.push(JSON.parse(JSON.stringify(message))) };
  runInNewContext(script, {
    addEventListener: (_name: string, listener: typeof listen) => (listen = listener),
    document: { querySelector: () => ({ contentWindow }) },
  });
  return { sent, tell: (origin: string, data: unknown) => listen({ origin, data }) };
}

test("only the crafts site gets the craft, each time that it says it is ready", () => {
  const craft = { content: "<p>Hi</p><script>alert('\\n')</script><!--" };
  const { sent, tell } = open(craft);
  // Begins with the site's whole address, so comparing only the start of the origin would let it
  // pass.
  tell("https://crafts.example.org", { state: "ready" });
  tell(SITE, { state: "busy" });
  tell(SITE, null);
  expect(sent).toEqual([]);
  tell(SITE, { state: "ready" });
  tell(SITE, { state: "ready" });
  expect(sent).toEqual([
    [craft, SITE],
    [craft, SITE],
  ]);
});
