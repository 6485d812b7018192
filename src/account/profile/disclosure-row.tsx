import { Spinner } from "@/design/controls/spinner";
import { Row } from "@/design/lists/row";

type DisclosureRowProps = {
  label: string;
  value: string;
  /** An action started by the row is still running. */
  isPending?: boolean;
  onPress: () => void;
};

/** A row with a value that opens a sheet or dialog. */
export function DisclosureRow({ isPending = false, ...props }: DisclosureRowProps) {
  return (
    <Row disabled={isPending} aria-busy={isPending} trailing={isPending && <Spinner className="size-4" />} {...props} />
  );
}
