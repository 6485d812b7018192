import { useUsageLabel } from "@/account/usage-meters";
import { HoldMenu, type HoldMenuProps } from "@/design/panels/hold-menu";
import { deleteRow, renameRow } from "@/drawer/chat-dialogs";
import { useText } from "@/i18n";

/** The menu has no row for what is undefined: the user may not do that. */
export type ChatOptions = {
  onRename?: () => void;
  onShare?: () => void;
  onConvertToProject?: () => void;
  onUsage: () => void;
  onDelete?: () => void;
};

type ChatOptionsMenuProps = ChatOptions & Pick<HoldMenuProps, "anchor" | "title" | "onClose">;

export function ChatOptionsMenu({ anchor, title, onClose, ...options }: ChatOptionsMenuProps) {
  const t = useText();
  const usage = useUsageLabel();
  const { onRename, onShare, onConvertToProject, onUsage, onDelete } = options;
  const rows: HoldMenuProps["rows"] = [
    onRename && renameRow(t, onRename),
    onShare && { icon: "share", label: t("common.share"), onPress: onShare },
    onConvertToProject && { icon: "project", label: t("drawer.header.saveAsProject"), onPress: onConvertToProject },
    { icon: "usage", label: t("drawer.header.usage"), detail: usage, onPress: onUsage },
    onDelete && deleteRow(t, onDelete),
  ];
  return <HoldMenu anchor={anchor} title={title} rows={rows} onClose={onClose} />;
}
