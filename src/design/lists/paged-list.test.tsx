/*
 * Runs `PagedList` against a scripted server and a real query client. `open` sets the script,
 * mounts `Letters` and lets the first requests finish; the tests then fire the events of the
 * `FlatList` or press buttons, and compare the visible letters with the page numbers that were
 * requested. The script and the request log are shared by the whole module, so `open` has to come
 * before any step that loads. Time is faked, so nothing moves until a test advances it.
 */
import { QueryClient, QueryClientProvider, onlineManager, useInfiniteQuery } from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useEffect } from "react";
import { FlatList, Text } from "react-native";

import { onlyFirstPage } from "@/api/cached-lists";

import { PagedList, type ListQuery } from "./paged-list";

/**
 * The rows of one page, or a request that throws.
 */
type Page = string[] | "refused";

/** The server's responses, one for each request. The last one is repeated. */
let responses: Page[];
/**
 * In the order of the requests, with repeated ones included.
 */
let requestedPages: number[];
/**
 * In milliseconds. At 0 no timer is involved. `open` doesn't reset it, `afterEach` does.
 */
let responseTime = 0;

const leave = jest.fn();
function Filters() {
  // `leave` is the effect's cleanup, so it runs only when the header is unmounted.
  useEffect(() => leave, []);
  return null;
}

function Letters({ isInSight, leaveOut = "" }: { isInSight?: boolean; leaveOut?: string }) {
  const query = useInfiniteQuery({
    queryKey: ["letters"],
    queryFn: async ({ pageParam }) => {
      requestedPages.push(pageParam);
      // Responses go by the order of requests, not by page number: loading page 1 again takes the
      // next one in the script. It is taken before the wait, so a request that is cancelled while
      // waiting has used up its response.
      const response = responses.length > 1 ? responses.shift()! : responses[0]!;
      if (responseTime > 0) await new Promise((resolve) => setTimeout(resolve, responseTime));
      if (response === "refused") throw new Error("No");
      return response;
    },
    initialPageParam: 1,
    // An empty page ends the list. The number comes from the pages held now, so after a cut to the
    // first page the next one is 2 again.
    getNextPageParam: (last, pages) => (last.length > 0 ? pages.length + 1 : undefined),
  });
  const letters = query.data?.pages.flat() ?? [];
  return (
    <PagedList
      query={query}
      queryKey={["letters"]}
      items={letters.filter((letter) => !leaveOut.includes(letter))}
      keyExtractor={(letter) => letter}
      renderItem={({ item }) => <Text>{item}</Text>}
      failure="Not loaded"
      empty={<Text>Nothing here</Text>}
      ListHeaderComponent={<Filters />}
      isInSight={isInSight}
    />
  );
}

/**
 * The async variant lets promises settle between timers, so a chain of several page loads finishes
 * in one call.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(5000));
/**
 * Only texts of a single character count as rows, which keeps labels and messages out.
 */
const letters = () => screen.queryAllByText(/^\w$/).map(({ props }) => props.children);
const reachEnd = async () => {
  fireEvent(screen.UNSAFE_getByType(FlatList), "endReached");
  await settle();
};
const tryAgain = async () => {
  fireEvent.press(screen.getByRole("button", { name: "Try again" }));
  await settle();
};

async function open(scripted: Page[], props: Parameters<typeof Letters>[0] = {}) {
  // Set before rendering, because mounting sends the first request.
  responses = scripted;
  requestedPages = [];
  // Unmounting an earlier tree has called it.
  leave.mockClear();
  // Without retries a refused request appears once in `requestedPages`.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false, gcTime: Infinity } } });
  render(
    <QueryClientProvider client={client}>
      <Letters {...props} />
    </QueryClientProvider>,
  );
  await settle();
  return client;
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  onlineManager.setOnline(true);
  responseTime = 0;
});

test("loads on over pages that add no row, three at a time, until the list ends", async () => {
  // All rows are filtered out. The count of empty pages starts at 1 for the first page, so pages 2
  // and 3 bring it to the limit of 3. The button sets it to 0, and page 5, being empty, ends the
  // list.
  await open([["a"], ["b"], ["c"], ["a"], []], { leaveOut: "abc" });
  expect(requestedPages).toEqual([1, 2, 3]);
  expect(screen.queryByText("Nothing here")).toBeNull();
  fireEvent.press(screen.getByRole("button", { name: "See more" }));
  await settle();
  expect(requestedPages).toEqual([1, 2, 3, 4, 5]);
  screen.getByText("Nothing here");
});

test("loads one page each time the end comes into sight", async () => {
  await open([["a"], ["b"], ["c"], []]);
  expect(requestedPages).toEqual([1]);
  await reachEnd();
  expect(letters()).toEqual(["a", "b"]);
  await reachEnd();
  await reachEnd();
  expect([letters(), requestedPages]).toEqual([
    ["a", "b", "c"],
    [1, 2, 3, 4],
  ]);
});

test("loads on however often it was cut to its start, as the drawer's chats are when it closes", async () => {
  const client = await open([["a"], ["b"]]);
  await reachEnd();
  // Five rounds exceed the limit of three empty pages, so loading would stop early if the count
  // weren't reset when rows arrive.
  for (let times = 1; times <= 5; times += 1) {
    act(() => void client.setQueryData(["letters"], onlyFirstPage));
    await settle();
    expect(letters()).toEqual(["a", "b"]);
  }
});

test("loads on after it was cut to its start while a page was loading", async () => {
  const client = await open([["a"], ["b"]]);
  await reachEnd();
  responseTime = 100;
  fireEvent(screen.UNSAFE_getByType(FlatList), "endReached");
  const wait = () => act(() => jest.advanceTimersByTimeAsync(50));
  await wait();
  // Page 3 is 50 ms into its 100 ms. The refetch cancels it and asks for page 1, which is still
  // loading when the content's height is reported below.
  client.setQueryData(["letters"], onlyFirstPage);
  void client.refetchQueries({ queryKey: ["letters"] });
  await wait();
  // The rows take less space again.
  fireEvent(screen.UNSAFE_getByType(FlatList), "contentSizeChange", 0, 0);
  await settle();
  expect(requestedPages).toEqual([1, 2, 3, 1, 2]);
});

test("pulled down, it loads its start alone", async () => {
  await open([["a"], ["b"], ["c"], ["d"]]);
  await reachEnd();
  await reachEnd();
  // The cached pages are cut to the first before the refetch, which would otherwise request all
  // three again. Page 1 then gets the fourth response, `d`.
  fireEvent(screen.UNSAFE_getByType(FlatList), "refresh");
  await settle();
  expect([letters(), requestedPages]).toEqual([["d"], [1, 2, 3, 1]]);
});

test("a next page that failed waits for the user, and the rows stay", async () => {
  await open([["a"], "refused", "refused", ["b"], []]);
  await reachEnd();
  expect(requestedPages).toEqual([1, 2]);
  screen.getByText("Not loaded");
  await tryAgain();
  // The second refusal adds one more request for page 2 and no further one until the next press.
  expect([letters(), requestedPages]).toEqual([["a"], [1, 2, 2]]);
  await tryAgain();
  expect(letters()).toEqual(["a", "b"]);
});

test("a first page that failed, or waits for a connection, can be tried again", async () => {
  await open(["refused", ["a"], []]);
  screen.getByText("Not loaded");
  expect(screen.queryByText("Nothing here")).toBeNull();
  await tryAgain();
  expect(letters()).toEqual(["a"]);

  screen.unmount();
  // Offline the request is paused, not failed, but the same message shows. It resumes by itself
  // once online, with no press.
  onlineManager.setOnline(false);
  await open([["a"], []]);
  screen.getByText("Not loaded");
  act(() => onlineManager.setOnline(true));
  await settle();
  expect(letters()).toEqual(["a"]);
});

test("rows of another request don't stand in for one that waits for a connection", () => {
  // Built by hand, since only these flags matter here. Rows are held back only while the query is
  // both placeholder data and paused; the second render lifts the pause and shows them.
  const query = { isPending: false, isPaused: true, isPlaceholderData: true, isError: false } as ListQuery;
  const list = (changes: Partial<ListQuery>) => (
    <QueryClientProvider client={new QueryClient()}>
      <PagedList
        query={{ ...query, ...changes }}
        items={["a"]}
        renderItem={({ item }) => <Text>{item}</Text>}
        failure="Not loaded"
        empty={<Text>Nothing here</Text>}
      />
    </QueryClientProvider>
  );
  render(list({}));
  expect(letters()).toEqual([]);
  screen.getByText("Not loaded");
  screen.rerender(list({ isPaused: false }));
  expect(letters()).toEqual(["a"]);
});

test("the header keeps its state when the last row goes, and when rows come back", async () => {
  // The two refetches take `[]` and then `["b"]`, so the list goes from one row to none and back.
  const client = await open([["a"], [], ["b"], []]);
  await act(() => client.refetchQueries());
  await settle();
  screen.getByText("Nothing here");
  await act(() => client.refetchQueries());
  await settle();
  expect(letters()).toEqual(["b"]);
  expect(leave).not.toHaveBeenCalled();
});

test("out of sight it loads no further page", async () => {
  // With its only row left out, the list would load on at once if it were in sight.
  await open([["a"], ["b"]], { leaveOut: "a", isInSight: false });
  expect(requestedPages).toEqual([1]);
});
