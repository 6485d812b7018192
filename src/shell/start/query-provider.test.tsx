import {
  focusManager,
  onlineManager,
  QueryClient,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from "@tanstack/react-query";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useEffect, useState } from "react";
import { Text } from "react-native";

import { SessionExpiredError, TimeoutError } from "@/api/errors";
import { storeQueries } from "@/utils/stored-queries";

import { QueryProvider } from "./query-provider";

jest.mock("expo-network", () => ({
  getNetworkStateAsync: async () => ({}),
  addNetworkStateListener: () => ({ remove: () => {} }),
}));

const query = { queryKey: ["greeting"], retryDelay: 1 };

let client: QueryClient;

function useClientOfTest() {
  const queryClient = useQueryClient();
  useEffect(() => void (client = queryClient), [queryClient]);
}

function Greeting({ load }: { load: () => Promise<string> }) {
  useClientOfTest();
  const { data, isError } = useQuery({ ...query, queryFn: load });
  return <Text>{isError ? "Something failed" : data}</Text>;
}

afterEach(() => {
  // What is kept for a week would keep the test running.
  client.clear();
});

test("stored queries are there from the first frame", () => {
  const before = new QueryClient();
  const stop = storeQueries(before);
  jest.useFakeTimers();
  before.setQueryData(query.queryKey, "stored");
  jest.advanceTimersByTime(1000);
  jest.useRealTimers();
  stop();
  render(
    <QueryProvider>
      <Greeting load={() => new Promise(() => {})} />
    </QueryProvider>,
  );
  screen.getByText("stored");
});

test.each([
  { failure: new Error("offline"), attempts: 2 },
  { failure: new SessionExpiredError(), attempts: 1 },
  { failure: new TimeoutError(), attempts: 1 },
])("a query that fails with '$failure' is tried $attempts times", async ({ failure, attempts }) => {
  const load = jest.fn().mockRejectedValue(failure);
  render(
    <QueryProvider>
      <Greeting load={load} />
    </QueryProvider>,
  );
  await screen.findByText("Something failed");
  expect(load).toHaveBeenCalledTimes(attempts);
});

test.each([
  { event: "the app returns to the front", set: (isBack: boolean) => focusManager.setFocused(isBack) },
  { event: "the app gets a connection", set: (isBack: boolean) => onlineManager.setOnline(isBack) },
  { event: "another view shows it", set: (isShown: boolean) => isShown && fireEvent.press(screen.getByText("Show")) },
])("a list that was scrolled far loads its first page again when $event", async ({ set }) => {
  jest.useFakeTimers();
  const requested: number[] = [];
  const list = {
    queryKey: ["numbers"],
    queryFn: async ({ pageParam }: { pageParam: number }) => {
      requested.push(pageParam);
      return { data: { numbers: [{ id: String(pageParam) }] } };
    },
    initialPageParam: 1,
    getNextPageParam: (_last: unknown, _pages: unknown, page: number) => page + 1,
  };
  function Numbers() {
    useClientOfTest();
    const [isShownTwice, setShownTwice] = useState(false);
    const { fetchNextPage } = useInfiniteQuery(list);
    return (
      <>
        <Text onPress={() => void fetchNextPage()}>More</Text>
        <Text onPress={() => setShownTwice(true)}>Show</Text>
        {isShownTwice && <Numbers />}
      </>
    );
  }
  render(
    <QueryProvider>
      <Numbers />
    </QueryProvider>,
  );
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  await pass(10);
  for (let page = 2; page <= 3; page++) {
    fireEvent.press(screen.getByText("More"));
    await pass(10);
  }
  set(false);
  await pass(10 * 60_000);
  set(true);
  await pass(10);
  expect(requested).toEqual([1, 2, 3, 1]);
});

test("what was loaded before the clock was set back is loaded again", async () => {
  jest.useFakeTimers();
  const load = jest.fn().mockResolvedValue("hello");
  render(
    <QueryProvider>
      <Greeting load={load} />
    </QueryProvider>,
  );
  const aMinute = () => act(() => jest.advanceTimersByTimeAsync(60_000));
  await aMinute();
  expect(load).toHaveBeenCalledTimes(1);
  jest.setSystemTime(Date.now() - 24 * 3_600_000);
  await aMinute();
  await aMinute();
  expect(load).toHaveBeenCalledTimes(2);
});
