/*
 * Runs the real server and checks it over HTTP, from sign-in and streamed answers to projects,
 * uploads and the paths that steer the tests. All tests share one server, which is reset before
 * each of them, so they can delete seeded chats freely but must not run at the same time. They
 * rely on ids, names and orders from the seeds, such as `lisbon` in the pins and `landlord` in the
 * folder `home`. An answer's body is read to its end before its thread is checked, except where a
 * broken connection is the point.
 */
import assert from "node:assert/strict";
import { randomUUID } from "node:crypto";
import { after, before, beforeEach, test } from "node:test";

import { start } from "./server.ts";
import { parseFrames, signIn, textIn } from "./test-support/client.ts";

let server: Awaited<ReturnType<typeof start>>;
/**
 * Reads `server.url` at the time of the call, so it can be defined before the server has started.
 * It returns the response unchecked: a refused call does not throw.
 */
const tell = (path: string, body: object = {}) =>
  fetch(server.url + path, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify(body),
  });

before(async () => {
  // Port 0 lets the system pick free ports, so the tests don't collide with a server that is
  // already running.
  server = await start({ port: 0, craftPort: 0 });
});
beforeEach(async () => {
  await tell("/test/reset");
  await tell("/test/pace", { times: 100 });
});
after(() => server.stop());

test("a turn is stored under the client's ids, and its chat appears with a title", async () => {
  const ada = await signIn(server.url);
  const { chatId, id, childId, response } = await ada.prompt({ content: "Can you help me to plan a trip to Porto?" });
  const frames = parseFrames(await response.text());
  assert.match(textIn(frames), /Day 1/);
  // A set keeps the order of first appearance, so this checks the order of the kinds of event,
  // however many messages there are.
  assert.deepEqual([...new Set(frames.map(({ event }) => event))], ["metadata", "message", "turnUsage", "usage"]);

  const { history } = await ada.post("/v1/user/history", { limit: 15, page: 1 });
  assert.deepEqual([history[0].id, history[0].title], [chatId, "Plan a trip to Porto"]);
  const { thread } = await ada.get(`/v1/user/history/${chatId}`);
  assert.deepEqual([thread[id].parentId, thread[id].childrenId], ["root", [childId]]);
  assert.equal(thread[childId].contentV2[0].text, textIn(frames));

  // Sending the same message id again asks for another answer. The prompt is not stored twice: it
  // gets a second child, after the first.
  const again = await ada.prompt({ content: "Can you help me to plan a trip to Porto?", chatId, id });
  await again.response.text();
  const { thread: later } = await ada.get(`/v1/user/history/${chatId}`);
  assert.deepEqual(later[id].childrenId, [childId, again.childId]);
});

test("each scenario behaves as described", async () => {
  const ada = await signIn(server.url);

  // The prompt's wording selects the scenario. A refusal arrives as an event within the stream, a
  // failure as the status of the response.
  const refused = parseFrames(await (await ada.prompt({ content: "refusal" })).response.text());
  const error = refused.find(({ event }) => event === "error")?.data;
  assert.ok(error && "type" in error && error.type === "LLM_CALL_REFUSAL");
  assert.equal((await ada.prompt({ content: "failure" })).response.status, 500);

  const cut = await (await ada.prompt({ content: "cut" })).response.text();
  // A complete frame ends with an empty line. Here the body ends early but can still be read; with
  // "network gone" the reading itself fails.
  assert.ok(!cut.endsWith("\n\n"), "the last frame stays unfinished");
  const lost = await ada.prompt({ content: "network gone" });
  await assert.rejects(lost.response.text());
  const { thread } = await ada.get(`/v1/user/history/${lost.chatId}`);
  assert.ok(thread[lost.childId].contentV2[0].text.length > 100, "what has been sent is stored");

  const expired = await ada.prompt({ content: "Expired token, please" });
  assert.equal(expired.response.status, 401);
  assert.equal((await expired.ask()).status, 401, "the old token stays refused");
  await ada.renewToken();
  // The same request succeeds after the renewal, so `ask` has to pick up the current token at each
  // call.
  assert.equal((await expired.ask()).status, 200);

  const sliced = await (await ada.prompt({ content: "crlf: hello" })).response.text();
  // The second condition finds a line feed without a carriage return before it: every line must
  // end in both.
  assert.ok(sliced.includes("\r\n\r\n") && !/[^\r]\n/.test(sliced));
  assert.ok(textIn(parseFrames(sliced)).length > 50);

  const long = parseFrames(await (await ada.prompt({ content: "very long" })).response.text());
  assert.ok(textIn(long).length >= 100_000);
});

test("a video waits for the consent that its answer asks for, and is made even if the client has disconnected", async () => {
  const ada = await signIn(server.url);
  const { chatId, response } = await ada.prompt({ content: "video" });
  const reader = response.body!.pipeThrough(new TextDecoderStream()).getReader();
  let text = "";
  let ircid: string | undefined;
  while (!ircid) {
    text += (await reader.read()).value;
    // The answer's markup sits inside a JSON string, so its quotes arrive with a backslash before
    // them, which the pattern expects.
    ircid = /ircid=\\"([^"\\]+)/.exec(text)?.[1];
  }
  // Disconnects before the consent is given, so the video has to be made with nobody reading the
  // answer.
  await reader.cancel();
  const event = {
    id: randomUUID(),
    name: "VIDEO_TOOL_CONSENT",
    status: "SUCCESS",
    data: { action: "video_generation", ircid, validity: "ONCE", aspectRatio: "9:16" },
  };
  assert.equal((await ada.call("POST", "/v1/thread/message", { chatId, event })).status, 200);
  assert.equal((await ada.call("POST", "/v1/thread/message", { chatId, event })).status, 404, "it can be given once");

  let stored = "";
  // No stream is left to wait for, so the stored chat is fetched until it has its usage, which
  // marks the answer as finished.
  while (!stored.includes('"usage"')) stored = JSON.stringify(await ada.get(`/v1/user/history/${chatId}`));
  const file = /<video src=\\"([^"\\]+)/.exec(stored)?.[1] ?? "";
  assert.equal((await fetch(file)).headers.get("content-type"), "video/mp4");
});

test("pins, folders and deletions are stored", async () => {
  const ada = await signIn(server.url);
  const pinned = async () =>
    (await ada.get("/v1/user/folders/get-pinned-chats")).pinnedChatHistory.map(({ id }: { id: string }) => id);
  await ada.post("/v1/user/folders/pin-chat", { chatId: "hills" });
  // The latest pin comes first, before the two from seeds.ts.
  assert.deepEqual(await pinned(), ["hills", "lisbon", "search-engine"]);

  const change = {
    type: "chats",
    action: "move-to-folder",
    itemIds: ["landlord"],
    moveFromFolderId: "home",
    moveToFolderId: "play",
  };
  const { tree } = await ada.post("/v1/user/folders/update-folder-tree", change);
  const chatsIn = (folder: string) =>
    tree.find(({ id }: { id: string }) => id === folder).chats.map(({ id }: { id: string }) => id);
  assert.ok(chatsIn("play").includes("landlord") && !chatsIn("home").includes("landlord"));

  await ada.call("DELETE", "/v1/user/history/hills");
  assert.equal((await ada.call("GET", "/v1/user/history/hills")).status, 404);
  // Deleting a chat also removes its pin, though nothing has unpinned it.
  assert.deepEqual(await pinned(), ["lisbon", "search-engine"]);
  await ada.post("/v1/user/folders/delete-folder-tree", { type: "chats", folderId: "play" });
  // `landlord` was in `home` at the start, so its loss also shows that the move above was stored.
  assert.equal((await ada.call("GET", "/v1/user/history/landlord")).status, 404, "a folder's chats go with it");
});

test("an invited user joins a project, and may do what the role allows", async () => {
  const [ada, mira] = await Promise.all([signIn(server.url), signIn(server.url, "mira@zephal.test")]);
  const project = await ada.post("/v1/projects/create", { name: "Garden", description: "Beds and paths" });
  const projectId: string = project.id;
  // To an outsider the project does not exist. Once Mira is a member, what her role forbids is
  // answered with 403 instead.
  assert.equal((await mira.call("GET", `/v2/projects/${projectId}`)).status, 404);

  // The capital M is deliberate: the invitation must reach the account whose address is written in
  // small letters.
  const invitations = { type: "EMAILS", emails: ["Mira@zephal.test"], role: "EDITOR" };
  await ada.post("/v1/projects/members/invite", { projectId, invitations });
  const open = (await mira.get("/v1/projects/invitations/list")).invitations;
  // Searched by project, because Mira also has the seeded invitation to the bakery.
  const { invitationId } = open.find((each: { projectId: string }) => each.projectId === projectId);
  await mira.post("/v1/projects/invitations/accept", { invitationId, projectId });

  const { members } = await ada.get(`/v1/projects/members/list?projectId=${projectId}`);
  assert.deepEqual(
    members.map(({ name, role, status }: Record<string, string>) => [name, role, status]),
    [
      ["Ada Quill", "OWNER", "ACTIVE"],
      ["Mira Lindqvist", "EDITOR", "ACTIVE"],
    ],
  );
  assert.equal((await mira.call("DELETE", `/v1/projects/${projectId}`)).status, 403);

  const chat = await mira.prompt({ content: "Which beds first?", projectId });
  await chat.response.text();
  assert.equal((await ada.call("GET", `/v1/user/history/${chat.chatId}`)).status, 404, "only hers until she shares it");
  await mira.post("/v1/projects/chat/share", { chatId: chat.chatId, projectId });
  const shared = await ada.post(`/v2/projects/history/${projectId}`, { limit: 20, offset: 0, tab: "SHARED_THREADS" });
  // Ada owns the project but not the chat, so it is listed for her as someone else's.
  assert.deepEqual([shared.threads[0].id, shared.threads[0].isOwnedByCurrentUser], [chat.chatId, false]);
  assert.equal((await ada.call("GET", `/v1/user/history/${chat.chatId}`)).status, 200);
});

test("a project's chats change only as far as the project and their owners allow", async () => {
  const [ada, ben] = await Promise.all([signIn(server.url), signIn(server.url, "ben@zephal.test")]);
  const statusOf = async (response: Promise<{ status: number }>) => (await response).status;
  const rename = (chatId: string) => ({ type: "chats", action: "rename-chat", itemIds: [chatId], updatedName: "Mine" });
  // Starts a prompt, a rename and a deletion at once. That suits only a person who is refused all
  // three, since a deletion that went through would race with the others.
  const changes = (person: typeof ada, chatId: string) => [
    statusOf(person.prompt({ content: "echo: x", chatId }).then(({ response }) => response)),
    statusOf(person.call("POST", "/v1/user/folders/update-folder-tree", rename(chatId))),
    statusOf(person.call("DELETE", `/v1/user/history/${chatId}`)),
  ];
  // Ben has shared this chat in a project that Ada owns, and still she can't change it.
  assert.deepEqual(await Promise.all(changes(ada, "flour-prices")), [404, 404, 404], "another's chat");
  // Ada owns this chat, but it belongs to a project, and such chats can't be pinned.
  assert.equal(await statusOf(ada.call("POST", "/v1/user/folders/pin-chat", { chatId: "croissants" })), 404);

  // Pinned first, so that the conversion has a pin to remove.
  await ada.post("/v1/user/folders/pin-chat", { chatId: "sky" });
  const details = { sourceChatId: "sky", name: "Skies", description: "All of them" };
  const { project } = await ada.post("/v1/projects/convert-chat", details);
  const { pinnedChatHistory } = await ada.get("/v1/user/folders/get-pinned-chats");
  assert.ok(!pinnedChatHistory.some(({ id }: { id: string }) => id === "sky"), "it is listed in its project only");
  await ada.call("DELETE", `/v1/projects/${project.id}`);
  // Deleting the project has archived it: its owner gets 403 for changes, not 404 as for something
  // that is gone.
  assert.deepEqual(await Promise.all(changes(ada, "sky")), [403, 403, 403], "an archived project's");
  assert.equal(await statusOf(ben.call("GET", "/v1/user/history/sky")), 404);
});

test("an upload goes to its signed address only, and can be fetched again", async () => {
  const ada = await signIn(server.url);
  // The umlaut, the spaces and the ampersand test that the name survives being part of an address.
  const asked = { files: [{ id: "f1", name: "Über uns & mehr.txt", type: "text/plain" }] };
  const { url, contentType, fileName } = (await ada.post("/v1/user/getPresignedUrl", asked)).signedUrls.f1;
  const put = (address: string, type: string) =>
    fetch(address, { method: "PUT", headers: { "content-type": type }, body: "Hello" });
  // Both wrong attempts come before the right one, which shows that they neither store anything
  // under the address nor use it up.
  assert.equal((await put(url.replace(/signature=.*/, "signature=x"), contentType)).status, 403);
  assert.equal((await put(url, "text/html")).status, 403);
  assert.equal((await put(url, contentType)).status, 200);

  // `gcsId` is the name that the server gave out with the address, not the user's file name.
  const attachment = {
    id: "f1",
    fileName: asked.files[0]!.name,
    mimeType: "text/plain",
    url,
    gcsId: fileName,
    type: "GLOBAL_FILE",
  };
  await ada.post("/v2/user/upload", { attachment, language: "ENGLISH" });
  const vault = await ada.post("/v1/user/vault/list", { limit: 20, offset: 0 });
  // The attachment was sent without a size; the 5 is the length of "Hello", taken from the upload.
  assert.deepEqual([vault.attachments[0].id, vault.attachments[0].metadata.size], ["f1", 5]);
  assert.equal(await (await fetch(vault.attachments[0].url)).text(), "Hello");

  const { status } = await ada.call("DELETE", "/v2/user/attachments/delete/single?id=f1", { id: "f1" });
  assert.equal(status, 200);
  assert.equal((await ada.post("/v1/user/vault/list", { limit: 20, offset: 0 })).total, vault.total - 1);
});

test("tests can make the next call of a path fail, and list the calls without their secrets", async () => {
  const ada = await signIn(server.url);
  // The pattern covers paths below the history but not the history itself. So the first call
  // passes without using up the failure, the second gets it, and the third is normal again.
  await tell("/test/next", { path: "/v1/user/history/*", status: 429, type: "RATE_LIMITED" });
  assert.equal((await ada.call("POST", "/v1/user/history", { limit: 1, page: 1 })).status, 200);
  assert.equal((await ada.call("GET", "/v1/user/history/lisbon")).status, 429);
  assert.equal((await ada.call("GET", "/v1/user/history/lisbon")).status, 200);
  await tell("/test/next", { path: "/v1/user/status", isLost: true });
  await assert.rejects(ada.call("GET", "/v1/user/status"));
  // Both losses look alike to the client. With `isLost` the chat is still there, so the deletion
  // never took effect; with `isResponseLost` it did, and only the reply is missing. The order
  // matters, because the second round removes the chat.
  for (const loss of ["isLost", "isResponseLost"]) {
    await tell("/test/next", { path: "/v1/user/history/lisbon", method: "DELETE", [loss]: true });
    await assert.rejects(ada.call("DELETE", "/v1/user/history/lisbon"));
    assert.equal((await ada.call("GET", "/v1/user/history/lisbon")).status, loss === "isLost" ? 200 : 404);
  }
  // A path that the server doesn't know is refused by name, so a typing error in a test shows at
  // once and not as a failure that never comes.
  const mistyped = await tell("/test/next", { path: "/v1/user/histroy/*", status: 500 });
  assert.equal(mistyped.status, 400);
  assert.match(await mistyped.text(), /histroy/);
  await tell("/test/expire-tokens");
  assert.equal((await ada.call("GET", "/v1/user/status")).status, 401);

  const calls = await (await fetch(`${server.url}/test/calls`)).text();
  assert.match(calls, /"path":"\/v1\/accounts:signInWithPassword"/);
  // The sign-in is listed, but the password from seeds.ts must not appear anywhere in the calls.
  assert.ok(!calls.includes("zephal-demo"));
  const seen = await (await fetch(`${server.url}/test/calls?path=/v1/user/history`)).json();
  // The first call to this exact path is the one that passed above, with its body kept.
  assert.deepEqual((seen as { body: unknown }[])[0]?.body, { limit: 1, page: 1 });
});
