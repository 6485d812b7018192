import Check from "lucide-react-native/icons/check";

import { ListRow } from "@/design/lists/list-row";
import { Icon } from "@/design/text/icon";

type LanguageRowProps = { name: string; ownName?: string; isSelected: boolean; onPress: () => void };

export function LanguageRow({ name, ownName, isSelected, onPress }: LanguageRowProps) {
  return (
    <ListRow
      className="min-h-14"
      role="radio"
      aria-checked={isSelected}
      title={name}
      detail={ownName === name ? undefined : ownName}
      trailing={isSelected && <Icon icon={Check} className="size-5 text-foreground" />}
      onPress={onPress}
    />
  );
}
