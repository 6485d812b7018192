import ChevronDown from "lucide-react-native/icons/chevron-down";
import { Pressable } from "react-native";
import Animated from "react-native-reanimated";

import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";

import { useConversationContext } from "../conversation-context";

/** Brings a reader who has scrolled away back to the latest message. */
export function ConversationScrollButton() {
  const t = useText();
  const { scrollToBottom, scrollButtonStyle, scrollButtonAnimatedProps, isScrollButtonReachable } =
    useConversationContext();
  return (
    <Animated.View
      className="absolute right-0 left-0 items-center"
      style={scrollButtonStyle}
      {...scrollButtonAnimatedProps}
      aria-hidden={!isScrollButtonReachable}
      importantForAccessibility={isScrollButtonReachable ? "auto" : "no-hide-descendants"}
    >
      <Pressable
        role="button"
        aria-label={t("chat.scrollToLatest")}
        testID="scroll-to-bottom"
        hitSlop={8}
        tabIndex={isScrollButtonReachable ? 0 : -1}
        className="size-9 items-center justify-center rounded-full border border-border bg-background shadow-float active:opacity-80"
        onPress={scrollToBottom}
      >
        <Icon icon={ChevronDown} className="size-[18px] text-foreground" strokeWidth={2} />
      </Pressable>
    </Animated.View>
  );
}
