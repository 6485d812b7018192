import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { SharedLinkList } from "./shared-link-list";
import { linksToChats } from "./shared-links";

jest.mock("@/api/helpers", () => ({ formatSharedDate: () => "Jan 1, 1970", sharedChatUrl: (id: string) => id }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Until the dialog that it opens or closes has done so. */
function press(name: string, index = 0) {
  fireEvent.press(screen.getAllByRole("button", { name }).at(index)!);
  act(() => jest.advanceTimersByTime(1000));
}

const chat = (chatId?: string, title?: string) => ({ chatId, title, updatedAt: 0 });

function open(pages: ReturnType<typeof chat>[][], state: { isError?: boolean; hasNextPage?: boolean } = {}) {
  const query = {
    isLoading: false,
    isError: false,
    isPaused: false,
    isRefetching: false,
    isFetching: false,
    isFetchingNextPage: false,
    isFetchNextPageError: false,
    hasNextPage: false,
    fetchNextPage: jest.fn(),
    refetch: jest.fn(),
    ...state,
  };
  const onDelete = jest.fn();
  render(
    <SharedLinkList
      pages={pages.map(linksToChats)}
      query={query}
      onDelete={onDelete}
      deleteMessage="The link will stop working."
      emptyLabel="Nothing shared"
      errorLabel="Not loaded"
    />,
  );
  return { query, onDelete };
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

test("a page that adds nothing asks for the next one, unless that failed", () => {
  expect(open([[chat()]], { hasNextPage: true }).query.fetchNextPage).toHaveBeenCalledTimes(1);
  expect(screen.queryByText("Nothing shared")).toBeNull();
  expect(open([[chat("a")]], { hasNextPage: true }).query.fetchNextPage).not.toHaveBeenCalled();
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

test("a first load that failed can be tried again", () => {
  const { query } = open([], { isError: true });
  screen.getByText("Not loaded");
  press("Try again");
  expect(query.refetch).toHaveBeenCalled();
});
