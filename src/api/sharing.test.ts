import { resetAccountStores } from "@/utils/stores";

import { shareChat, shareCraft } from "./sharing";
import { refusal, serveRequests, success } from "./test-support";

afterEach(() => jest.restoreAllMocks());

test("a shared chat has a link, or sharing fails", async () => {
  const responses = [success({ sharedChatId: "s" }), success({})];
  serveRequests({ "POST /v1/user/shareChat": () => responses.shift()! });
  await expect(shareChat("c", "Title")).resolves.toMatch(/\/chat\/share\/s$/);
  await expect(shareChat("c", "Title")).rejects.toThrow();
});

const craft = { attributes: { identifier: "i", title: "t", type: "text/html" }, content: "<p>" };

test("a craft isn't shared by the next user who comes while it is being looked up", async () => {
  const check = Promise.withResolvers<Response>();
  const { sent } = serveRequests({ "GET /v1/user/crafts/check": () => check.promise });
  void shareCraft({ chatId: "c", messageId: "m", index: 2, craft });
  resetAccountStores();
  check.resolve(success({}));
  await new Promise((resolve) => setTimeout(resolve));
  expect(sent.map(({ method }) => method)).toEqual(["GET"]);
});

test.each([
  { name: "is shared once", check: () => success({ id: "old" }), link: "shared/old", requests: 1 },
  { name: "is shared when it was not", check: () => refusal(404), link: "shared/new", requests: 2 },
  { name: "is shared when the check finds nothing", check: () => success({}), link: "shared/new", requests: 2 },
])("a craft $name", async ({ check, link, requests }) => {
  const { sent } = serveRequests({
    "GET /v1/user/crafts/check": check,
    "POST /v1/user/crafts/share": () => success({ id: "new" }),
  });
  await expect(shareCraft({ chatId: "c", messageId: "m", index: 2, craft })).resolves.toMatch(new RegExp(`/${link}$`));
  expect(sent).toHaveLength(requests);
  expect(sent[0]?.path).toBe("/v1/user/crafts/check?index=2&messageId=m");
  if (requests > 1) expect(sent[1]?.body).toMatchObject({ index: 2, access: "public", watermark: true });
});
