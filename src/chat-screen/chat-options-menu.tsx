import ChartPie from "lucide-react-native/icons/chart-pie";
import Layers from "lucide-react-native/icons/layers";
import Pencil from "lucide-react-native/icons/pencil";
import Share from "lucide-react-native/icons/share-2";
import Trash from "lucide-react-native/icons/trash-2";

import { useUsageLabel } from "@/account/usage-meters";
import { HeaderMenu, type HeaderMenuItem, type useHeaderMenu } from "@/design/header/header-menu";
import { useText } from "@/i18n";

/** What the user may not do is left out. */
export type ChatOptions = {
  onRename?: () => void;
  onShare?: () => void;
  onConvertToProject?: () => void;
  onUsage: () => void;
  onDelete?: () => void;
};

type ChatOptionsMenuProps = ChatOptions & {
  menu: ReturnType<typeof useHeaderMenu>;
  title: string | undefined;
};

export function ChatOptionsMenu({ menu, title, ...options }: ChatOptionsMenuProps) {
  const t = useText();
  const usage = useUsageLabel();
  const { onRename, onShare, onConvertToProject, onUsage, onDelete } = options;
  const items: (HeaderMenuItem | undefined)[] = [
    onRename && { icon: Pencil, label: t("common.rename"), onPress: onRename },
    onShare && { icon: Share, label: t("common.share"), onPress: onShare },
    onConvertToProject && { icon: Layers, label: t("drawer.header.saveAsProject"), onPress: onConvertToProject },
    { icon: ChartPie, label: t("drawer.header.usage"), subtitle: usage, onPress: onUsage },
    onDelete && { icon: Trash, label: t("common.delete"), destructive: true, onPress: onDelete },
  ];
  return (
    <HeaderMenu
      anchor={menu.anchor}
      title={title}
      items={items.filter((item) => item !== undefined)}
      onClose={menu.close}
    />
  );
}
