import { QueryClient, QueryClientProvider, useQuery } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react-native";
import type { PropsWithChildren } from "react";

import { MO } from "@/api/mutations";
import { QO } from "@/api/queries";
import { refusal, serveRequests, success } from "@/api/test-support";
import { showAlert } from "@/design/dialogs/show-alert";

import { useMutationWithAlert } from "./use-mutation-with-alert";

jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));

const chat = (id: string) => ({ id, title: id, updatedAt: 0 });
const settle = () => act(() => jest.advanceTimersByTimeAsync(50));

function renderWithClient<Result>(useResult: () => Result) {
  const client = new QueryClient();
  return renderHook(useResult, {
    wrapper: ({ children }: PropsWithChildren) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  });
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(showAlert).mockClear();
});

test("a double tap publishes once, and a project whose publishing got no response shows as published", async () => {
  let isPubliclyAccessible = false;
  const { sent } = serveRequests({
    "GET /v1/projects/sharing/status": () => success({ isPubliclyAccessible }),
    "POST /v1/projects/sharing/public": () => {
      isPubliclyAccessible = true;
      throw new TypeError("Network request failed");
    },
  });
  const { result } = renderWithClient(() => ({
    sharing: useQuery(QO.ProjectSharing("p")).data,
    publish: useMutationWithAlert(MO.ProjectPublish, "project.share.publishFailed"),
  }));
  await settle();
  expect(result.current.sharing).toEqual({ isPubliclyAccessible: false });

  const { mutate } = result.current.publish;
  act(() => [1, 2].forEach(() => mutate({ body: { includeChats: false, projectId: "p" } })));
  await settle();
  expect(sent.filter(({ method }) => method === "POST")).toHaveLength(1);
  expect(showAlert).not.toHaveBeenCalled();
  expect(result.current.sharing).toEqual({ isPubliclyAccessible: true });

  act(() => mutate({ body: { includeChats: false, projectId: "p" } }));
  await settle();
  expect(sent.filter(({ method }) => method === "POST")).toHaveLength(2);
});

test("a change back is no double tap, and only the failure of the last change shows", async () => {
  const { sent } = serveRequests({ "POST /v1/user/folders/update-folder-tree": () => refusal(500) });
  const { result } = renderWithClient(() => useMutationWithAlert(MO.FolderMove, "drawer.folderActionFailed.move"));
  act(() => ["a", "b", "a", "a"].forEach((to) => result.current.mutate({ chat: chat("a"), to })));
  await settle();
  expect(sent.filter(({ path }) => path.includes("update")).map(({ body }) => body)).toMatchObject(
    ["a", "b", "a"].map((folderId) => ({ folderId })),
  );
  expect(showAlert).toHaveBeenCalledTimes(1);
});

test("a chat that is deleted while it is being pinned shows no notice", async () => {
  const pinning = Promise.withResolvers<Response>();
  serveRequests({
    "POST /v1/user/folders/pin-chat": () => pinning.promise,
    "DELETE /v1/user/history/a": () => success(null),
  });
  const { result } = renderWithClient(() => ({
    pin: useMutationWithAlert(MO.ChatPin, "drawer.chatActionFailed.pin"),
    remove: useMutationWithAlert(MO.ChatDelete, "drawer.chatActionFailed.delete"),
  }));
  act(() => ["a", "b"].forEach((chatId) => result.current.pin.mutate({ chat: chat(chatId) })));
  act(() => result.current.remove.mutate({ path: { chatId: "a" } }));
  await settle();
  pinning.resolve(refusal(404));
  await settle();
  // Only for the other chat.
  expect(showAlert).toHaveBeenCalledTimes(1);
});

test("a change that was refused can be made again at once, though the lists are still loading", async () => {
  const answers = [() => refusal(500), () => success(null)];
  const { sent } = serveRequests({
    "POST /v1/projects/members/update": () => answers.shift()!(),
    "GET /v1/projects/members/list": () => new Promise(() => {}),
  });
  const { result } = renderWithClient(() => ({
    members: useQuery(QO.ProjectMembers("p")),
    role: useMutationWithAlert(MO.ProjectMemberRole, "project.members.changeRoleFailed"),
  }));
  for (let tap = 0; tap < 2; tap++) {
    const body = { projectId: "p", userId: "ben", role: "EDITOR" } as const;
    act(() => result.current.role.mutate({ body, email: "ben@zephal.test" }));
    await settle();
  }
  expect(sent.filter(({ method }) => method === "POST")).toHaveLength(2);
  expect(showAlert).toHaveBeenCalledTimes(1);
});
