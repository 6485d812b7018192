import Copy from "lucide-react-native/icons/copy";
import Trash from "lucide-react-native/icons/trash-2";
import { memo } from "react";
import { Pressable, View } from "react-native";

import { ListRow } from "@/design/lists/list-row";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { useLocalized, useText } from "@/i18n";
import { copyText } from "@/platform/clipboard";
import { openLink } from "@/platform/open-link";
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
        <RowButton icon={Copy} label={t("account.sharedLinks.copyLink")} onPress={copy} />
        <RowButton icon={Trash} label={t("common.delete")} onPress={() => onDelete(link)} />
      </View>
    </View>
  );
});

type RowButtonProps = { icon: IconGlyph; label: string; onPress: () => void };

const RowButton = ({ icon, label, onPress }: RowButtonProps) => (
  <Pressable
    role="button"
    aria-label={label}
    hitSlop={4}
    className="size-10 items-center justify-center rounded-full active:bg-accent"
    onPress={onPress}
  >
    <Icon icon={icon} className="size-4.5 text-muted-foreground" />
  </Pressable>
);
