import { ScrollView } from "react-native";

import { LogOutSection } from "./log-out-section";

export function SettingsScreen() {
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="pt-4 pb-safe">
      <LogOutSection />
    </ScrollView>
  );
}
