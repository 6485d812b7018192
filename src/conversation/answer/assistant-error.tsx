import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { View } from "react-native";

import { useRegenerate } from "@/chat/store/chat-provider";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import { Button } from "@/design/controls/button";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

/** Why there is no answer, or not all of it, and a way to ask again. */
export function AssistantError({ message }: { message: ThreadMessage }) {
  const t = useText();
  const regenerate = useRegenerate();

  function tryAgain() {
    analytics.track({ name: "regenerate" });
    regenerate(message);
  }

  return (
    <View className="gap-3 rounded-2xl border border-border bg-card p-4" role="alert">
      <View className="flex-row gap-2.5">
        <Icon icon={TriangleAlert} className="mt-0.5 size-4 text-muted-foreground" />
        <Text variant="subhead" tone="default" className="flex-1">
          {message.error?.message || t("chat.assistant.couldNotAnswer")}
        </Text>
      </View>
      <Button label={t("common.tryAgain")} variant="secondary" size="sm" className="self-start" onPress={tryAgain} />
    </View>
  );
}
