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
  // A page that adds no row leaves the list as it was, and no scrolling asks for the next one.
  const isStuck = pages.at(-1)?.length === 0 && hasNextPage && !isFetchNextPageError;
  useEffect(() => {
    if (isStuck && !isFetching) void fetchNextPage();
  }, [isStuck, isFetching, fetchNextPage]);

  function loadMore() {
    if (hasNextPage && !isFetching) void fetchNextPage();
  }

  function remove() {
    if (pending) onDelete(pending.id);
    setPending(undefined);
  }

  function placeholder() {
    if (query.isLoading || isStuck) return <ListLoading />;
    // Without a connection the first request waits for one.
    if (query.isError || query.isPaused) return <ListError message={errorLabel} onRetry={() => void query.refetch()} />;
    return <ListEmpty icon={Link} description={emptyLabel} />;
  }

  return (
    <View className="flex-1 bg-background">
      <FlatList
        data={links}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SharedLinkRow link={item} onDelete={setPending} />}
        ListEmptyComponent={placeholder()}
        ListFooterComponent={query.isFetchingNextPage && links.length > 0 ? LoadingMore : null}
        contentContainerClassName="grow pb-safe"
        refreshControl={<RefreshControl refreshing={query.isRefetching} onRefresh={() => void query.refetch()} />}
        onEndReachedThreshold={0.5}
        onEndReached={loadMore}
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

const LoadingMore = () => (
  <View className="items-center py-4">
    <Spinner />
  </View>
);
