import type { UseInfiniteQueryResult } from "@tanstack/react-query";
import Link from "lucide-react-native/icons/link";
import { useEffect, useState } from "react";
import { FlatList, RefreshControl, View } from "react-native";

import { Spinner } from "@/design/controls/spinner";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { ListEmpty, ListError, ListLoading } from "@/design/lists/list-states";
import { useText } from "@/i18n";

import { SharedLinkRow } from "./shared-link-row";
import { withoutRepeats, type SharedLink } from "./shared-links";

type SharedLinkListProps = {
  /** The links of each loaded page. */
  pages: readonly SharedLink[][];
  query: Pick<
    UseInfiniteQueryResult,
    | "isLoading"
    | "isError"
    | "isPaused"
    | "isRefetching"
    | "isFetching"
    | "isFetchingNextPage"
    | "isFetchNextPageError"
    | "hasNextPage"
    | "fetchNextPage"
    | "refetch"
  >;
  onDelete: (id: string) => void;
  deleteMessage: string;
  emptyLabel: string;
  errorLabel: string;
};

export function SharedLinkList({
  query,
  onDelete,
  deleteMessage,
  emptyLabel,
  errorLabel,
  ...props
}: SharedLinkListProps) {
  const t = useText();
  const [pending, setPending] = useState<SharedLink>();
  const pages = withoutRepeats(props.pages);
  const links = pages.flat();

  const { hasNextPage, isFetching, isFetchNextPageError, fetchNextPage } = query;
  /** How many rows there were when their end was last in sight. An empty list shows its end. */
  const [endSeenAt, setEndSeenAt] = useState(0);
  const wantsMore = endSeenAt === links.length && hasNextPage && !isFetchNextPageError;
  useEffect(() => {
    if (wantsMore && !isFetching) void fetchNextPage();
  }, [wantsMore, isFetching, fetchNextPage]);

  function noteEnd() {
    setEndSeenAt(links.length);
    if (isFetchNextPageError && !isFetching) void fetchNextPage();
  }

  function remove() {
    if (pending) onDelete(pending.id);
    setPending(undefined);
  }

  function placeholder() {
    if (query.isLoading || wantsMore) return <ListLoading />;
    // Without a connection the first request waits for one.
    const hasFailed = query.isError || (query.isPaused && pages.length === 0);
    if (hasFailed) return <ListError message={errorLabel} onRetry={() => void query.refetch()} />;
    return <ListEmpty icon={Link} description={emptyLabel} />;
  }

  return (
    <View className="flex-1 bg-background">
      <FlatList
        // Each looks for its end anew, also when it is as long as the other.
        key={links.length === 0 ? "empty" : "filled"}
        data={links}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SharedLinkRow link={item} onDelete={setPending} />}
        ListEmptyComponent={placeholder()}
        ListFooterComponent={
          hasNextPage && links.length > 0 ? <LoadingMore isLoading={query.isFetchingNextPage} /> : null
        }
        contentContainerClassName={links.length === 0 ? "grow" : "pb-safe"}
        refreshControl={<RefreshControl refreshing={query.isRefetching} onRefresh={() => void query.refetch()} />}
        onEndReachedThreshold={0.5}
        onEndReached={noteEnd}
      />
      <ConfirmDialog
        visible={pending !== undefined}
        destructive
        title={
          pending?.title
            ? t("account.sharedLinks.deleteTitle", { title: pending.title })
            : t("account.sharedLinks.deleteUntitled")
        }
        message={deleteMessage}
        confirmLabel={t("common.delete")}
        onConfirm={remove}
        onCancel={() => setPending(undefined)}
      />
    </View>
  );
}

/** As high without the spinner: a list whose length changes reports its end again, and would never rest offline. */
const LoadingMore = ({ isLoading }: { isLoading: boolean }) => (
  <View className="h-14 items-center justify-center">{isLoading && <Spinner />}</View>
);
