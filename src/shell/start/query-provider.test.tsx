import { dehydrate, QueryClient, useQuery, useQueryClient } from "@tanstack/react-query";
import { render, screen, waitFor } from "@testing-library/react-native";
import { useEffect } from "react";
import { Text } from "react-native";

import { SessionExpiredError, TimeoutError } from "@/api/errors";
import { APP_VERSION_WITH_BUILD } from "@/platform/settings";
import { queryCache, queryPersister } from "@/utils/storage";

import { QueryProvider } from "./query-provider";

jest.mock("expo-network", () => ({
  getNetworkStateAsync: async () => ({}),
  addNetworkStateListener: () => ({ remove: () => {} }),
}));

const DAY = 24 * 60 * 60 * 1000;
const query = { queryKey: ["greeting"], retryDelay: 1 };

let client: QueryClient;

function Greeting({ load }: { load: () => Promise<string> }) {
  const queryClient = useQueryClient();
  useEffect(() => void (client = queryClient), [queryClient]);
  const { data, isError } = useQuery({ ...query, queryFn: load });
  return <Text>{isError ? "Something failed" : data}</Text>;
}

async function store({ age, version }: { age: number; version: string }) {
  const before = new QueryClient();
  before.setQueryData(query.queryKey, "stored");
  await queryPersister.persistClient({ buster: version, timestamp: Date.now() - age, clientState: dehydrate(before) });
  before.clear();
  await waitFor(() => expect(queryCache.getAllKeys()).toHaveLength(1), { timeout: 3000 });
}

async function greetingAfterStart(): Promise<string> {
  render(
    <QueryProvider>
      <Greeting load={() => new Promise((resolve) => setTimeout(() => resolve("fetched"), 100))} />
    </QueryProvider>,
  );
  return (await screen.findByText(/stored|fetched/)).props.children;
}

afterEach(() => {
  // What is kept for a week would keep the test running.
  client.clear();
  return queryPersister.removeClient();
});

test.each([
  { name: "six days old", age: 6 * DAY, version: APP_VERSION_WITH_BUILD, shown: "stored" },
  { name: "older than a week", age: 7 * DAY + 1, version: APP_VERSION_WITH_BUILD, shown: "fetched" },
  { name: "of another version", age: 0, version: "0.0.1 (1)", shown: "fetched" },
])("a start with server data $name shows what was $shown", async ({ age, version, shown }) => {
  await store({ age, version });
  expect(await greetingAfterStart()).toBe(shown);
});

test("a start with a broken copy begins with nothing", async () => {
  jest.spyOn(console, "error").mockImplementation(() => {});
  jest.spyOn(console, "warn").mockImplementation(() => {});
  await store({ age: 0, version: APP_VERSION_WITH_BUILD });
  for (const key of queryCache.getAllKeys()) queryCache.set(key, '{"timestamp": 1');
  expect(await greetingAfterStart()).toBe("fetched");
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
