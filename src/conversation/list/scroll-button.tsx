import ChevronDown from "lucide-react-native/icons/chevron-down";
import Animated from "react-native-reanimated";

import { IconButton } from "@/design/controls/icon-button";
import { useText } from "@/i18n";
import { useInert } from "@/platform/interaction/inert";

import { useConversationContext } from "../conversation-context";

/** Scrolls back to the latest message. */
export function ConversationScrollButton() {
  const t = useText();
  const { scrollToBottom, scrollButtonStyle, isScrollButtonReachable } = useConversationContext();
  return (
    <Animated.View
      className="absolute right-0 left-0 items-center"
      style={scrollButtonStyle}
      {...useInert(!isScrollButtonReachable)}
      pointerEvents={isScrollButtonReachable ? "box-none" : "none"}
    >
      <IconButton
        icon={ChevronDown}
        label={t("chat.scrollToLatest")}
        variant="outline"
        testID="scroll-to-bottom"
        hitSlop={8}
        className="size-9 bg-background shadow-float"
        onPress={scrollToBottom}
      />
    </Animated.View>
  );
}
