import { useInfiniteQuery, useMutation } from "@tanstack/react-query";

import { MO } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import { useText } from "@/i18n";

import { SharedLinkList } from "./shared-link-list";
import { linksToCrafts } from "./shared-links";

export function SharedCraftsScreen() {
  const t = useText();
  const query = useInfiniteQuery(QOI.SharedCrafts);
  const revoke = useMutation(MO.SharedCraftDelete);
  return (
    <SharedLinkList
      pages={query.data?.pages.map(({ crafts }) => linksToCrafts(crafts)) ?? []}
      query={query}
      queryKey={QOI.SharedCrafts.queryKey}
      onDelete={(id) => revoke.mutate({ query: { id } })}
      deleteMessage={t("account.sharedCrafts.deleteMessage")}
      emptyLabel={t("account.sharedCrafts.empty")}
      errorLabel={t("account.sharedCrafts.loadFailed")}
    />
  );
}
