import { onlineManager, useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState, type ReactElement, type Ref } from "react";
import { FlatList, View, type FlatListProps } from "react-native";

import { describeError } from "@/api/errors";
import { onlyFirstPage } from "@/api/cached-lists";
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
  /** Its data are those of the previous request, until its own arrive. */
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

/** What a list without rows shows. Offline its request is paused, which counts as failed. */
function emptyListState(query: ListQuery, isLoadingMore = false): "loading" | "failed" | "empty" {
  if (query.isPending || query.isPlaceholderData || isLoadingMore) return query.isPaused ? "failed" : "loading";
  if (query.isError) return query.isFetching ? "loading" : "failed";
  return "empty";
}

/**
 * A page may add no visible row, as when all its chats are in folders. After this many such pages one after another,
 * the user has to ask for more.
 */
const MAX_EMPTY_PAGES = 3;

/** The end counts as reached when less than this share of the list's height is left below the screen. */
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
  /** For a list with pages: pulling it down then loads only its first page again, not all that were loaded. */
  queryKey?: QueryKey;
  /** The rows of all loaded pages, or those of them that the screen shows. */
  items: readonly Item[];
  /** Says that the list could not be loaded. By default the text of the error. */
  failure?: string;
  /** Shown once the whole list is loaded and has no rows. */
  empty: ReactElement | null;
  /** For the views that are shown if there are no rows. */
  placeholderClassName?: string;
  /** Whether further pages may load. Not in a list that is mounted but hidden, as in the closed drawer. */
  isInSight?: boolean;
};

/**
 * A list that the server returns in pages. Pages load when the end is reached, until the screen is full or the list
 * ends; after a failure only when the user asks or scrolls to the end again. Takes all other props of a `FlatList`.
 * Pulling it down loads the list again, unless `refreshing` and `onRefresh` are given.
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
  failure = describeReason(query),
  empty,
  isInSight = true,
  placeholderClassName,
  contentContainerClassName,
  ...props
}: PagedListProps<Item>) {
  const { hasNextPage = false, isFetching, isFetchNextPageError, fetchNextPage } = query;
  // Offline the rows of the previous request would stay, and look like the result of this one.
  const items = query.isPlaceholderData && query.isPaused ? [] : given;
  const isEmpty = items.length === 0;
  /** How many rows there were when their end was last reached, and how many pages have added none since then. */
  const [end, setEnd] = useState({ rows: 0, emptyPages: 1 });
  const wasEndReached = end.rows === items.length;
  const emptyPages = wasEndReached ? end.emptyPages : 0;
  // Other rows mean that a page has added some. The list may be cut to the earlier ones again, which must load on then.
  if (!wasEndReached && end.emptyPages > 0) setEnd({ ...end, emptyPages: 0 });
  const isWaitingForUser = hasNextPage && emptyPages >= MAX_EMPTY_PAGES;
  const isAtEnd = isInSight && (isEmpty || wasEndReached);
  const isLoadingMore = isAtEnd && hasNextPage && !isFetchNextPageError && !isWaitingForUser;
  const loadNextPage = useEffectEvent(() => {
    // The list may have been cut to its start meanwhile, which has cancelled the request and moved the end.
    const countPage = (now: typeof end) => (now === end ? { ...end, emptyPages: emptyPages + 1 } : now);
    void fetchNextPage?.().then(() => setEnd(countPage));
  });
  useEffect(() => {
    if (isLoadingMore && !isFetching) loadNextPage();
  }, [isLoadingMore, isFetching, emptyPages]);

  const loadMore = () => setEnd({ rows: items.length, emptyPages: 0 });

  function handleEndReached() {
    if (!wasEndReached) loadMore();
    if (isFetchNextPageError && !isFetching) void fetchNextPage?.();
  }

  /** If all rows fit on the screen, `FlatList` doesn't report that their end is reached, so compare the heights. */
  const height = useRef(0);
  function handleContentHeight(contentHeight: number) {
    if (!wasEndReached && contentHeight <= (1 + END_THRESHOLD) * height.current) loadMore();
  }

  const retry = () => void (isFetchNextPageError ? fetchNextPage?.() : query.refetch());

  /** The refresh indicator is only for a pull, not for a refetch in the background. */
  const [isPulled, setPulled] = useState(false);
  const client = useQueryClient();
  function refresh() {
    setPulled(true);
    if (queryKey && onlineManager.isOnline()) client.setQueryData(queryKey, onlyFirstPage);
    void query.refetch().finally(() => setPulled(false));
  }

  const nextPage = <NextPage {...{ query, failure, retry }} onLoadMore={isWaitingForUser ? loadMore : undefined} />;
  return (
    <FlatList
      refreshing={isPulled && query.isRefetching}
      onRefresh={refresh}
      {...props}
      data={items}
      contentContainerClassName={cn(isEmpty && "grow", contentContainerClassName)}
      ListEmptyComponent={
        isWaitingForUser ? (
          nextPage
        ) : (
          <Placeholder {...{ query, failure, empty, isLoadingMore }} className={placeholderClassName} onRetry={retry} />
        )
      }
      ListFooterComponent={hasNextPage && !isEmpty ? nextPage : null}
      onLayout={(event) => {
        height.current = event.nativeEvent.layout.height;
        reportScroll(event);
      }}
      onContentSizeChange={(_width, contentHeight) => handleContentHeight(contentHeight)}
      onEndReachedThreshold={END_THRESHOLD}
      onEndReached={handleEndReached}
    />
  );
}

const describeReason = ({ error }: ListQuery) => describeError(error ?? new Error("Offline"));

type PlaceholderProps = {
  query: ListQuery;
  failure?: string;
  empty?: ReactElement | null;
  isLoadingMore?: boolean;
  className?: string;
  onRetry?: () => void;
};

/** Shown while a query has no data to show: a spinner, an error, or the view for an empty result. */
export function Placeholder({
  query,
  failure = describeReason(query),
  empty = null,
  isLoadingMore,
  className,
  onRetry,
}: PlaceholderProps) {
  const retry = onRetry ?? (() => void query.refetch());
  const state = emptyListState(query, isLoadingMore);
  if (state === "loading") return <ListLoading className={className} />;
  return state === "failed" ? <ListError className={className} message={failure} onRetry={retry} /> : empty;
}

type NextPageProps = { query: ListQuery; failure: string; retry: () => void; onLoadMore?: () => void };

/**
 * The end of the list, which shows how its next page is doing. Its height must not change: a `FlatList` reports its end
 * again when its content's height changes, so a failing request would be repeated for ever.
 */
function NextPage({ query: { isFetchingNextPage, isFetchNextPageError }, failure, retry, onLoadMore }: NextPageProps) {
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
        onLoadMore && button(t("drawer.seeMore"), onLoadMore)
      )}
    </View>
  );
}
