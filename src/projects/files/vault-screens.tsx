/*
 * Shows the user's vault as a grid of files with a bar for the storage used, and the same files
 * one at a time in a pager. Both screens read the query QOI.VaultItems, so they share one cached
 * list, and a file is opened by its position in that list. VaultScreen sets up uploads, deletion
 * and selection and hands them to the grid. When an upload settles, the list is loaded again
 * through the cache that both screens read.
 */
import { useInfiniteQuery, useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { View } from "react-native";

import { refreshExtendedLists } from "@/api/cached-lists";
import { MO } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import type { StorageInfo } from "@/api/records";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { BackToChatButton } from "@/design/header/back-to-chat";
import { ListEmpty } from "@/design/lists/list-states";
import { Placeholder } from "@/design/lists/paged-list";
import { Text } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { formatPercent } from "@/i18n/numbers";

import { useRefetchOnFocus } from "../use-refetch-on-focus";
import { AttachmentGrid } from "./attachment-grid";
import { FilePager } from "./file-pager";
import { useAttachmentSelection } from "./selection";
import { storageShare, storageText, storageTone } from "./storage-share";
import { useAttachmentUploads } from "./uploads";

/** All files that the user has uploaded. */
export function VaultScreen() {
  const t = useText();
  const client = useQueryClient();
  const query = useInfiniteQuery(QOI.VaultItems);
  useRefetchOnFocus(QOI.VaultItems.queryKey);
  // Empty while nothing has loaded, so the grid and the selection need no case of their own for
  // it.
  const attachments = query.data?.attachments ?? [];
  // Without a projectId the uploads are kept under "vault", so failed ones are there again when
  // the user returns.
  const uploads = useAttachmentUploads({
    // The promise is handed back because the hook waits for it: a finished upload leaves the
    // pending ones only after this reload has settled.
    onSettled: () => refreshExtendedLists(client, QOI.VaultItems.queryKey),
  });
  const deletion = useMutationWithAlert(MO.VaultAttachmentsDelete, "vault.deleteFailed");
  const selection = useAttachmentSelection({
    attachments,
    isDeleting: deletion.isPending,
    onDelete: deletion.mutate,
  });
  // The file's index in attachments goes into the address. indexOf compares by identity, so the
  // file must come from this very array: for a copy it would give -1.
  return (
    <View className="flex-1 bg-background">
      <BackToChatButton />
      <AttachmentGrid
        attachments={attachments}
        screenTitle={t("app.titles.vault")}
        uploads={uploads}
        selection={selection}
        onOpen={(file) => router.navigate({ pathname: "/vault/file", params: { index: attachments.indexOf(file) } })}
        deleteTitle={t("vault.deleteTitle")}
        deleteMessage={(count) => t("vault.deleteMessage", { count })}
        query={query}
        queryKey={QOI.VaultItems.queryKey}
        failure={t("vault.loadFailed")}
        empty={<ListEmpty title={t("vault.emptyTitle")} description={t("vault.emptyDescription")} />}
        ListHeaderComponent={query.data?.storageInfo ? <StorageUsage storage={query.data.storageInfo} /> : null}
      />
    </View>
  );
}

/**
 * Class names are written out in full because Tailwind collects them from the source text; a name
 * put together at run time would get no style.
 */
const FILLS = { success: "bg-success", warning: "bg-warning", destructive: "bg-destructive" };

function StorageUsage({ storage }: { storage: StorageInfo }) {
  const write = useLocalized(storageText);
  const writePercent = useLocalized(formatPercent);
  // One percentage feeds the label, the colour and the width of the bar, so the three can't
  // disagree.
  const percent = storageShare(storage);
  return (
    <View className="gap-2.5 px-4 pt-1 pb-2">
      <View className="flex-row items-baseline justify-between gap-3">
        <Text variant="footnote" tone="muted" className="shrink">
          {write(storage)}
        </Text>
        <Text variant="footnote" weight="medium" tone="muted">
          {writePercent(percent)}
        </Text>
      </View>
      <View className="h-1.5 overflow-hidden rounded-full bg-muted">
        <View className={`h-full rounded-full ${FILLS[storageTone(percent)]}`} style={{ width: `${percent}%` }} />
      </View>
    </View>
  );
}

/** The same files, one a page. */
export function VaultFileScreen() {
  const t = useText();
  const query = useInfiniteQuery(QOI.VaultItems);
  // Data is checked rather than the query's state, so files that are already cached stay on screen
  // when a later reload fails.
  return (
    <View className="flex-1 bg-background">
      {query.data ? (
        <FilePager files={query.data.attachments} missing={t("vault.itemGone")} />
      ) : (
        <Placeholder query={query} failure={t("vault.loadFailed")} />
      )}
    </View>
  );
}
