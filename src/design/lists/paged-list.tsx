import { onlineManager, useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState, type ReactElement, type Ref } from "react";
import { FlatList, View, type FlatListProps } from "react-native";

import { describeError } from "@/api/errors";
import { startOf } from "@/api/loaded-lists";
import { useText } from "@/i18n";
import { reportScroll } from "@/platform/interaction/report-scroll";

import { Button } from "../controls/button";
import { Spinner } from "../controls/spinner";
import { cn } from "../text/cn";
import { Text } from "../text/text";
import { ListError, ListLoading } from "./list-states";

/** What `useInfiniteQuery` gives. For a list without further pages, what `useQuery` gives. */
export type ListQuery = {
  isPending: boolean;
  isPaused: boolean;
  /** Its data are those of another request, until its own arrive. */
  isPlaceholderData?: boolean;
  isError: boolean;
  error?: unknown;
  isFetching: boolean;
  isRefetching: boolean;
  refetch: () => Promise<unknown>;
  hasNextPage?: boolean;
  isFetchingNextPage?: boolean;
  isFetchNextPageError?: boolean;
  fetchNextPage?: () => Promise<unknown>;
};

/** What a list without rows has to say. Without a connection its request waits for one. */
function emptyListState(query: ListQuery, isLoadingOn = false): "loading" | "failed" | "empty" {
  if (query.isPending || query.isPlaceholderData || isLoadingOn) return query.isPaused ? "failed" : "loading";
  if (query.isError) return query.isFetching ? "loading" : "failed";
  return "empty";
}

/** So many pages may add no row, as when all chats lie in folders. Further ones come when the user asks. */
const MOST_PAGES_IN_VAIN = 3;

/** The end is in sight when no more than this share of the list's height lies beneath. */
const END_THRESHOLD = 0.5;

type PagedListProps<Item> = Omit<
  FlatListProps<Item>,
  | "data"
  | "onContentSizeChange"
  | "onEndReached"
  | "onEndReachedThreshold"
  | "onLayout"
  | "ListEmptyComponent"
  | "ListFooterComponent"
> & {
  ref?: Ref<FlatList>;
  query: ListQuery;
  /** Where a list of pages lies in the cache: pulling it down then loads its start alone, and the rest by scrolling. */
  queryKey?: QueryKey;
  /** The rows of all loaded pages; a screen may leave some out. */
  items: readonly Item[];
  /** Says that the list could not be loaded; otherwise the reason is told. */
  failure?: string;
  /** Shown once it is certain that there is nothing. */
  empty: ReactElement | null;
  /** For what stands in the place of rows, where there is little room. */
  placeholderClassName?: string;
  /** Whether further pages may load: not in a list that is mounted but out of sight. */
  isInSight?: boolean;
};

/**
 * A long list of the service. Its next page loads when the end comes into sight, and on until the screen is full or
 * the list ends; after a failure only when the user asks or comes back to the end. Takes all other props of a
 * `FlatList`; pulling it down loads everything again, unless `refreshing` and `onRefresh` say otherwise.
 *
 * ```tsx
 * const query = useInfiniteQuery(QOI.Projects());
 * <PagedList
 *   query={query}
 *   queryKey={QOI.Projects().queryKey}
 *   items={query.data ?? []}
 *   keyExtractor={({ id }) => id}
 *   renderItem={({ item }) => <ProjectRow project={item} />}
 *   failure={t("projects.loadFailed")}
 *   empty={<ListEmpty description={t("projects.empty")} />}
 * />
 * ```
 */
export function PagedList<Item>({
  query,
  queryKey,
  items: given,
  failure = reasonOf(query),
  empty,
  isInSight = true,
  placeholderClassName,
  contentContainerClassName,
  ...props
}: PagedListProps<Item>) {
  const { hasNextPage = false, isFetching, isFetchNextPageError, fetchNextPage } = query;
  // Without a connection the former rows would pass for those that were asked for.
  const items = query.isPlaceholderData && query.isPaused ? [] : given;
  const isEmpty = items.length === 0;
  /** How many rows there were when their end was last in sight, and how many pages have added none to them since. */
  const [end, setEnd] = useState({ rows: 0, pagesInVain: 1 });
  const isEndKnown = end.rows === items.length;
  const pagesInVain = isEndKnown ? end.pagesInVain : 0;
  const isWaiting = hasNextPage && pagesInVain >= MOST_PAGES_IN_VAIN;
  const isEndInSight = isInSight && (isEmpty || isEndKnown);
  const isLoadingOn = isEndInSight && hasNextPage && !isFetchNextPageError && !isWaiting;
  const loadAfter = useEffectEvent((pagesBefore: number) => {
    void fetchNextPage?.().then(() => setEnd({ rows: items.length, pagesInVain: pagesBefore + 1 }));
  });
  useEffect(() => {
    if (isLoadingOn && !isFetching) loadAfter(pagesInVain);
  }, [isLoadingOn, isFetching, pagesInVain]);

  const goOn = () => setEnd({ rows: items.length, pagesInVain: 0 });

  function noteEnd() {
    if (!isEndKnown) goOn();
    if (isFetchNextPageError && !isFetching) void fetchNextPage?.();
  }

  /** A `FlatList` looks for its end before the first rows are there, and not again if they fit on the screen. */
  const height = useRef(0);
  function noteLength(length: number) {
    if (!isEndKnown && length <= (1 + END_THRESHOLD) * height.current) goOn();
  }

  const retry = () => void (isFetchNextPageError ? fetchNextPage?.() : query.refetch());

  /** What loads by itself shows no sign of it. */
  const [isPulled, setPulled] = useState(false);
  const client = useQueryClient();
  function refresh() {
    setPulled(true);
    if (queryKey && onlineManager.isOnline()) client.setQueryData(queryKey, startOf);
    void query.refetch().finally(() => setPulled(false));
  }

  const nextPage = <NextPage {...{ query, failure, retry }} onGoOn={isWaiting ? goOn : undefined} />;
  return (
    <FlatList
      refreshing={isPulled && query.isRefetching}
      onRefresh={refresh}
      {...props}
      data={items}
      contentContainerClassName={cn(isEmpty && "grow", contentContainerClassName)}
      ListEmptyComponent={
        isWaiting ? (
          nextPage
        ) : (
          <Placeholder {...{ query, failure, empty, isLoadingOn }} className={placeholderClassName} onRetry={retry} />
        )
      }
      ListFooterComponent={hasNextPage && !isEmpty ? nextPage : null}
      onLayout={(event) => {
        height.current = event.nativeEvent.layout.height;
        reportScroll(event);
      }}
      onContentSizeChange={(_width, length) => noteLength(length)}
      onEndReachedThreshold={END_THRESHOLD}
      onEndReached={noteEnd}
    />
  );
}

const reasonOf = ({ error }: ListQuery) => describeError(error ?? new Error("Offline"));

type PlaceholderProps = {
  query: ListQuery;
  failure?: string;
  empty?: ReactElement | null;
  isLoadingOn?: boolean;
  className?: string;
  onRetry?: () => void;
};

/** In the place of what a query has not brought: that it loads, that it failed, or that there is nothing. */
export function Placeholder({
  query,
  failure = reasonOf(query),
  empty = null,
  isLoadingOn,
  className,
  onRetry = () => void query.refetch(),
}: PlaceholderProps) {
  const state = emptyListState(query, isLoadingOn);
  if (state === "loading") return <ListLoading className={className} />;
  return state === "failed" ? <ListError {...{ onRetry, className }} message={failure} /> : empty;
}

type NextPageProps = { query: ListQuery; failure: string; retry: () => void; onGoOn?: () => void };

/** Always as high: a list whose length changes reports its end again, and would never rest while requests fail. */
function NextPage({ query: { isFetchingNextPage, isFetchNextPageError }, failure, retry, onGoOn }: NextPageProps) {
  const t = useText();
  const button = (label: string, onPress: () => void) => (
    <Button label={label} variant="secondary" size="sm" onPress={onPress} />
  );
  return (
    <View className="h-16 flex-row items-center justify-center gap-3 px-4">
      {isFetchingNextPage ? (
        <Spinner />
      ) : isFetchNextPageError ? (
        <>
          <Text variant="footnote" tone="muted" numberOfLines={2} className="shrink" accessibilityLiveRegion="polite">
            {failure}
          </Text>
          {button(t("common.tryAgain"), retry)}
        </>
      ) : (
        onGoOn && button(t("drawer.seeMore"), onGoOn)
      )}
    </View>
  );
}
