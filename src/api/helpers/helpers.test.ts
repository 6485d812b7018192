/*
 * Tests the helpers for projects, shared crafts, settings, support mails and dates. Those that
 * talk to the service run against handlers given to `serveRequests`, whose `sent` list shows which
 * requests went out, in what order and with what body. The others are called directly with plain
 * values.
 */
import { refusal, serveRequests, success } from "../test-support";
import {
  createProject,
  formatSharedDate,
  getSupportUrl,
  hasProjectDetailErrors,
  mergeSettings,
  shareCraft,
  updateProjectDetails,
  validateProjectDetails,
} from ".";

afterEach(() => jest.restoreAllMocks());

const valid = { name: "Trip", description: "To the sea" };

// Each row replaces or adds one field of a valid project. Outer blanks don't count towards the
// length of a name: " abc " is too short with its 3 letters, and 100 letters plus a space still
// pass where 101 fail. Blank instructions are allowed, unlike a blank name.
test.each([
  { details: { name: "  \n" }, errors: { name: "nameRequired" } },
  { details: { name: " abc " }, errors: { name: "tooShort" } },
  { details: { name: `${"n".repeat(100)} ` }, errors: {} },
  { details: { name: "n".repeat(101) }, errors: { name: "nameTooLong" } },
  { details: { description: "" }, errors: { description: "descriptionRequired" } },
  { details: { description: "d".repeat(501) }, errors: { description: "descriptionTooLong" } },
  { details: { systemPrompt: " " }, errors: {} },
  { details: { systemPrompt: "i".repeat(2501) }, errors: { systemPrompt: "instructionsTooLong" } },
])("judges project details: $errors", ({ details, errors }) => {
  const found = validateProjectDetails({ ...valid, ...details });
  expect(found).toEqual(errors);
  expect(hasProjectDetailErrors(found)).toBe(Object.keys(errors).length > 0);
});

// An update with blank instructions has to send an empty string, since leaving the field out
// wouldn't tell the service to clear them. The two answers differ in shape, bare and wrapped in
// `project`, yet both calls resolve to the project itself.
test("a project's emptied instructions are sent, missing ones are not", async () => {
  const project = { id: "p", name: "Trip" };
  const { sent } = serveRequests({
    "POST /v1/projects/create": () => success(project),
    "POST /v1/projects/update": () => success({ project }),
  });
  await expect(createProject({ ...valid, name: " Trip " })).resolves.toEqual(project);
  await expect(updateProjectDetails({ ...valid, id: "p", systemPrompt: "  " })).resolves.toEqual(project);
  expect(sent.map(({ body }) => body)).toEqual([valid, { ...valid, id: "p", systemPrompt: "" }]);
});

// An id in the answer to the check is reused, so no second request follows. A 404 and an answer
// without an id both lead to a new share.
test.each([
  { name: "is shared once", check: () => success({ id: "old" }), link: "shared/old", requests: 1 },
  { name: "is shared when it was not", check: () => refusal(404), link: "shared/new", requests: 2 },
  { name: "is shared when nobody can tell", check: () => success({}), link: "shared/new", requests: 2 },
])("a craft $name", async ({ check, link, requests }) => {
  const { sent } = serveRequests({
    "GET /v1/user/crafts/check": check,
    "POST /v1/user/crafts/share": () => success({ id: "new" }),
  });
  const craft = { attributes: { identifier: "i", title: "t", type: "text/html" }, content: "<p>" };
  await expect(shareCraft({ chatId: "c", messageId: "m", index: 2, craft })).resolves.toMatch(new RegExp(`/${link}$`));
  expect(sent).toHaveLength(requests);
  // The path is compared as text, so the order of the query's parameters counts too.
  expect(sent[0]?.path).toBe("/v1/user/crafts/check?index=2&messageId=m");
  if (requests > 1) expect(sent[1]?.body).toMatchObject({ index: 2, access: "public", watermark: true });
});

test("settings merge one level deep", () => {
  const current = { focusMode: { isEnabled: true, mode: "ACADEMIC" }, aiModel: "luna" };
  // `mode` survives although the change names only `isEnabled`: nested fields are merged, not
  // replaced as a whole.
  expect(mergeSettings(current, { focusMode: { isEnabled: false }, aiLanguage: "CZECH" })).toEqual({
    focusMode: { isEnabled: false, mode: "ACADEMIC" },
    aiModel: "luna",
    aiLanguage: "CZECH",
  });
  // The settings passed in must stay as they were.
  expect(current.focusMode.isEnabled).toBe(true);
});

test("a mail to the support names the version below a line", () => {
  const { protocol, searchParams } = new URL(getSupportUrl());
  expect(protocol).toBe("mailto:");
  expect(searchParams.get("subject")).toBe("Mobile Support");
  // `searchParams` has already decoded the body, so the pattern sees real line breaks. The text
  // starts with two of them, which leaves room above the line.
  expect(searchParams.get("body")).toMatch(/^\n\n-{10}\nVersion: .+\nPlatform: .+$/);
});

// Zero is a real date and must not be treated as missing.
test.each([
  [0, "Jan 1, 1970"],
  ["soon", ""],
])("the date %p reads %p", (date, text) => expect(formatSharedDate(date)).toBe(text));
