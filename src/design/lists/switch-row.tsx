import { Switch, View } from "react-native";

import { useAppColorScheme } from "../theme/appearance";
import { Row } from "./row";

export type SwitchRowProps = {
  label: string;
  description?: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
};

export function SwitchRow({ label, description, value, onValueChange, disabled }: SwitchRowProps) {
  const scheme = useAppColorScheme();
  return (
    <Row
      label={label}
      description={description}
      trailing={
        <View className="shrink-0 self-center">
          <Switch
            key={scheme}
            aria-label={label}
            value={value}
            onValueChange={onValueChange}
            disabled={disabled}
            trackColorOnClassName="accent-foreground"
            trackColorOffClassName="accent-border"
            thumbColorClassName="accent-background"
          />
        </View>
      }
    />
  );
}
