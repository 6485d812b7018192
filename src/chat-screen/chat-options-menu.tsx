import { useUsageLabel } from "@/account/usage-meters";
import { HoldMenu, type HoldMenuProps, type HoldMenuRow } from "@/design/panels/hold-menu";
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
  const rows: (HoldMenuRow | undefined)[] = [
    onRename && { icon: "edit", label: t("common.rename"), onPress: onRename },
    onShare && { icon: "share", label: t("common.share"), onPress: onShare },
    onConvertToProject && { icon: "project", label: t("drawer.header.saveAsProject"), onPress: onConvertToProject },
    { icon: "usage", label: t("drawer.header.usage"), detail: usage, onPress: onUsage },
    onDelete && { icon: "delete", label: t("common.delete"), destructive: true, onPress: onDelete },
  ];
  return <HoldMenu anchor={anchor} title={title} rows={rows.filter((row) => row !== undefined)} onClose={onClose} />;
}
