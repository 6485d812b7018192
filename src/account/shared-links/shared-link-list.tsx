import type { QueryKey } from "@tanstack/react-query";
import Link from "lucide-react-native/icons/link";
import { useState } from "react";
import { View } from "react-native";

import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { ListEmpty } from "@/design/lists/list-states";
import { PagedList, type ListQuery } from "@/design/lists/paged-list";
import { useText } from "@/i18n";
import { uniqueById } from "@/utils/unique-by-id";

import { SharedLinkRow } from "./shared-link-row";
import type { SharedLink } from "./shared-links";

type SharedLinkListProps = {
  /** The links of each loaded page. */
  pages: readonly SharedLink[][];
  query: ListQuery;
  queryKey: QueryKey;
  onDelete: (id: string) => void;
  deleteMessage: string;
  emptyLabel: string;
  errorLabel: string;
};

export function SharedLinkList({
  pages,
  query,
  queryKey,
  onDelete,
  deleteMessage,
  emptyLabel,
  errorLabel,
}: SharedLinkListProps) {
  const t = useText();
  const [pending, setPending] = useState<SharedLink>();

  function remove() {
    if (pending) onDelete(pending.id);
    setPending(undefined);
  }

  return (
    <View className="flex-1 bg-background">
      <PagedList
        query={query}
        queryKey={queryKey}
        items={pages.flat().filter(uniqueById())}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SharedLinkRow link={item} onDelete={setPending} />}
        failure={errorLabel}
        empty={<ListEmpty icon={Link} description={emptyLabel} />}
        contentContainerClassName="pb-safe"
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
