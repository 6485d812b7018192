import { View } from "react-native";

import { BackToChatButton } from "@/design/header/back-to-chat";

/** A page with its title, the way back and nothing else. */
export function EmptyScreen() {
  return (
    <View className="flex-1 bg-background">
      <BackToChatButton />
    </View>
  );
}
