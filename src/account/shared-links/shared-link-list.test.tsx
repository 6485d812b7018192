import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { SharedLinkList } from "./shared-link-list";
import { linksToChats } from "./shared-links";

jest.mock("@/api/sharing", () => ({ sharedChatUrl: (id: string) => id }));

beforeEach(() => jest.useFakeTimers());

/** Until the dialog that it opens or closes has done so. */
function press(name: string, index = 0) {
  fireEvent.press(screen.getAllByRole("button", { name }).at(index)!);
  act(() => jest.advanceTimersByTime(1000));
}

const chat = (chatId?: string, title?: string) => ({ chatId, title, updatedAt: 0 });

function open(pages: ReturnType<typeof chat>[][]) {
  const query = {
    isPending: false,
    isPaused: false,
    isError: false,
    isFetching: false,
    isRefetching: false,
    refetch: jest.fn(),
  };
  const onDelete = jest.fn();
  render(
    <QueryClientProvider client={new QueryClient()}>
      <SharedLinkList
        pages={pages.map(linksToChats)}
        query={query}
        queryKey={["links"]}
        onDelete={onDelete}
        deleteMessage="The link will stop working."
        emptyLabel="Nothing shared"
        errorLabel="Not loaded"
      />
    </QueryClientProvider>,
  );
  return { onDelete };
}

test("a link that moved to the next page shows once, and one without an id never", () => {
  open([
    [chat("a", "Tides"), chat(undefined, "Lost")],
    [chat("a", "Tides"), chat("b")],
  ]);
  expect(screen.getAllByRole("button", { name: "Copy link" })).toHaveLength(2);
  screen.getByText("Tides");
  screen.getByText("Untitled");
});

test("the link whose deletion is confirmed is deleted", () => {
  const { onDelete } = open([[chat("a", "Tides"), chat("b")]]);
  press("Delete");
  screen.getByText("Delete “Tides”?");
  press("Cancel");
  expect(onDelete).not.toHaveBeenCalled();
  press("Delete", 1);
  screen.getByText("Delete?");
  press("Delete", -1);
  expect(onDelete.mock.calls).toEqual([["b"]]);
});
