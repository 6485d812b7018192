import { safeLink } from "./safe-link";

test.each([
  { address: "https://example.org/a?b#c", kind: "page" },
  { address: " HTTP://example.org", kind: "page" },
  { address: "mailto:help@example.org", kind: "app" },
  { address: "tel:+49301234", kind: "app" },
  { address: "javascript:alert(1)", kind: undefined },
  { address: "java\nscript:alert(1)", kind: undefined },
  { address: "intent://scan/#Intent;end", kind: undefined },
  { address: "file:///data/secret", kind: undefined },
  { address: "//example.org", kind: undefined },
  { address: "", kind: undefined },
])("$address opens as $kind", ({ address, kind }) => expect(safeLink(address)?.kind).toBe(kind));

test("a scheme is written in lower case, as Android needs it", () =>
  expect(safeLink("Https://Example.org/A")).toEqual({ kind: "page", url: "https://Example.org/A" }));
