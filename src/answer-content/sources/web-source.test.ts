/*
 * Checks how a source's address is shortened for display and what part of it goes to the icon
 * service.
 */
import { getDomain, getFaviconUrl } from "./web-source";

test.each([
  ["https://www.example.org/a?b#c", "example.org"],
  ["https://www.www.example.org", "www.example.org"],
  ["https://wwwhere.example.org", "wwwhere.example.org"],
  ["no address", "no address"],
])("%s is shown as %s", (url, domain) => expect(getDomain(url)).toBe(domain));

// The path and the token must not appear in the icon's address.
test("the icon service gets the site and nothing else", () => {
  const icon = getFaviconUrl("https://www.example.org/private?token=1");
  expect(icon).toMatch(
    /\/faviconV2\?client=SOCIAL&type=FAVICON&fallback_opts=TYPE,SIZE,URL&url=http:\/\/www\.example\.org&size=64$/,
  );
  expect(getFaviconUrl("no address")).toBeUndefined();
});
