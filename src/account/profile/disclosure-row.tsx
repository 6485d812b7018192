import ChevronRight from "lucide-react-native/icons/chevron-right";

import { Spinner } from "@/design/controls/spinner";
import { Row } from "@/design/lists/row";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";

type DisclosureRowProps = {
  label: string;
  value: string;
  /** An action started by the row is still running. */
  isPending?: boolean;
  onPress: () => void;
};

/** A row with a value that opens a sheet or dialog. */
export function DisclosureRow({ label, value, isPending = false, onPress }: DisclosureRowProps) {
  return (
    <Row disabled={isPending} aria-busy={isPending} onPress={onPress}>
      <Text variant="body" tone="default" className="shrink-0 py-3">
        {label}
      </Text>
      <Text variant="subhead" tone="muted" numberOfLines={1} className="min-w-0 flex-1 text-right">
        {value}
      </Text>
      {isPending ? (
        <Spinner className="size-4" />
      ) : (
        <Icon icon={ChevronRight} className="size-4 shrink-0 text-muted-foreground" />
      )}
    </Row>
  );
}
