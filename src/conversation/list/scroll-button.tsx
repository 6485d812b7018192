import ChevronDown from "lucide-react-native/icons/chevron-down";
import Animated from "react-native-reanimated";

import { IconButton } from "@/design/controls/icon-button";
import { useText } from "@/i18n";

import { useConversationContext } from "../conversation-context";

/** Scrolls back to the latest message. */
export function ConversationScrollButton() {
  const t = useText();
  const { scrollToBottom, scrollButtonStyle, isScrollButtonReachable } = useConversationContext();
  return (
    <Animated.View
      className="absolute right-0 left-0 items-center"
      style={scrollButtonStyle}
      pointerEvents={isScrollButtonReachable ? "box-none" : "none"}
      aria-hidden={!isScrollButtonReachable}
      importantForAccessibility={isScrollButtonReachable ? "auto" : "no-hide-descendants"}
    >
      <IconButton
        icon={ChevronDown}
        label={t("chat.scrollToLatest")}
        variant="outline"
        testID="scroll-to-bottom"
        hitSlop={8}
        tabIndex={isScrollButtonReachable ? 0 : -1}
        className="size-9 bg-background shadow-float"
        onPress={scrollToBottom}
      />
    </Animated.View>
  );
}
