import { QueryClient, useQuery, useQueryClient } from "@tanstack/react-query";
import { act, render, screen } from "@testing-library/react-native";
import { useEffect } from "react";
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

function Greeting({ load }: { load: () => Promise<string> }) {
  const queryClient = useQueryClient();
  useEffect(() => void (client = queryClient), [queryClient]);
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
  jest.useRealTimers();
});
