/*
 * Checks how a project's texts are judged and what creating and updating a project send.
 * `serveRequests` answers the given routes and records the requests in `sent`, so the tests can
 * compare bodies in the order of sending.
 */
import { createProject, hasProjectDetailErrors, updateProjectDetails, validateProjectDetails } from "./project-details";
import { serveRequests, success } from "./test-support";

afterEach(() => jest.restoreAllMocks());

const valid = { name: "Trip", description: "To the sea" };

// Each case replaces one field of `valid`, so the other two add no error. The padded "abc" has 3
// characters once trimmed, below the minimum of 4; 100 letters and a space are trimmed to exactly
// the limit, which is allowed.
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
  // `toEqual` treats undefined fields as missing, so a result with three undefined fields equals
  // `{}`.
  expect(found).toEqual(errors);
  expect(hasProjectDetailErrors(found)).toBe(Object.keys(errors).length > 0);
});

test("a project's emptied instructions are sent, missing ones are not", async () => {
  const project = { id: "p", name: "Trip" };
  const { sent } = serveRequests({ "POST /v1/projects/create": () => success(project) });
  await expect(createProject({ ...valid, name: " Trip " })).resolves.toEqual(project);
  await createProject({ ...valid, systemPrompt: "  " });
  expect(sent.map(({ body }) => body)).toEqual([valid, { ...valid, systemPrompt: "" }]);
});

test("an update keeps the details that another member has changed meanwhile", async () => {
  const project = { id: "p", name: "New name", description: "To the sea", symbol: "🦭", systemPrompt: "Be brief" };
  const { sent } = serveRequests({
    "GET /v2/projects/p": () => success({ project, memory: null }),
    "POST /v1/projects/update": () => success({ project }),
  });
  await updateProjectDetails({ id: "p", systemPrompt: "" });
  // `sent[0]` is the request that loads the project. The empty text wins over the loaded one
  // because the changed fields are spread last.
  expect(sent[1]?.body).toEqual({ ...project, systemPrompt: "" });
});
