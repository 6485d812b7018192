import { useInfiniteQuery, useMutation } from "@tanstack/react-query";

import { MO } from "@/api/mutations";
import { QOI } from "@/api/paged-queries";
import { useText } from "@/i18n";

import { SharedLinkList } from "./shared-link-list";
import { linksToChats } from "./shared-links";

export function SharedChatsScreen() {
  const t = useText();
  const query = useInfiniteQuery(QOI.SharedChats);
  const revoke = useMutation(MO.SharedChatDelete);
  return (
    <SharedLinkList
      pages={query.data?.pages.map(({ history }) => linksToChats(history)) ?? []}
      query={query}
      queryKey={QOI.SharedChats.queryKey}
      onDelete={(sharedChatId) => revoke.mutate({ path: { sharedChatId } })}
      deleteMessage={t("account.sharedChats.deleteMessage")}
      emptyLabel={t("account.sharedChats.empty")}
      errorLabel={t("account.sharedChats.loadFailed")}
    />
  );
}
