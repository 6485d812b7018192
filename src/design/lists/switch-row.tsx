/*
 * Puts a switch at the end of a list row and gives both the same label; it keeps no state, so the
 * caller owns `value`.
 */
import { Switch } from "../controls/switch";
import { Row } from "./row";

export type SwitchRowProps = {
  label: string;
  description?: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
};

export function SwitchRow({ label, description, value, onValueChange, disabled }: SwitchRowProps) {
  return (
    <Row
      label={label}
      description={description}
      trailing={<Switch label={label} value={value} onValueChange={onValueChange} disabled={disabled} />}
    />
  );
}
