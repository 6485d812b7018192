import Copy from "lucide-react-native/icons/copy";
import Trash from "lucide-react-native/icons/trash-2";
import { memo } from "react";
import { View } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { ListRow } from "@/design/lists/list-row";
import { useLocalized, useText } from "@/i18n";
import { copyText } from "@/platform/links/clipboard";
import { openLink } from "@/platform/links/open-link";
import { hapticSelect } from "@/utils/haptics";

import { formatSharedDate, type SharedLink } from "./shared-links";

type SharedLinkRowProps = { link: SharedLink; onDelete: (link: SharedLink) => void };

export const SharedLinkRow = memo(function SharedLinkRow({ link, onDelete }: SharedLinkRowProps) {
  const t = useText();
  const date = useLocalized(formatSharedDate);

  function copy() {
    copyText(link.url);
    hapticSelect();
  }

  return (
    <View className="justify-center">
      <ListRow
        className="min-h-14 pr-24"
        title={link.title || t("account.sharedLinks.untitled")}
        detail={date(link.updatedAt)}
        onPress={() => void openLink(link.url)}
      />
      <View className="absolute right-3 flex-row">
        <IconButton variant="quiet" icon={Copy} label={t("account.sharedLinks.copyLink")} onPress={copy} />
        <IconButton variant="quiet" icon={Trash} label={t("common.delete")} onPress={() => onDelete(link)} />
      </View>
    </View>
  );
});
