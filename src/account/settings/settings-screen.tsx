import { ScrollView } from "react-native";

import { IS_INTERNAL_BUILD } from "@/platform/settings";

import { UsageLimits } from "../usage-limits";
import { AboutSection } from "./about-section";
import { AccountHeader } from "./account-header";
import { AppSection } from "./app-section";
import { BackendSection } from "./backend-section";
import { ChatSection } from "./chat-section";
import { LogOutSection } from "./log-out-section";

export function SettingsScreen() {
  return (
    <ScrollView className="flex-1 bg-background" contentContainerClassName="pt-2 pb-safe">
      <AccountHeader />
      <UsageLimits />
      <AppSection />
      <ChatSection />
      {IS_INTERNAL_BUILD && <BackendSection />}
      <AboutSection />
      <LogOutSection />
    </ScrollView>
  );
}
