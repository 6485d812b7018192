import Search from "lucide-react-native/icons/search";
import SquarePen from "lucide-react-native/icons/square-pen";
import type { ReactNode } from "react";
import { View } from "react-native";

import { AccountMark } from "@/account/account-avatar";
import { useAccountIdentity } from "@/account/account-identity";
import { IconButton } from "@/design/controls/icon-button";
import { Icon } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { EdgeScrim } from "./edge-scrim";
import { FooterPill } from "./footer-pill";
import { ZephalWordmark } from "./wordmark";

type BarProps = { height: number; onHeight: (height: number) => void };

export function DrawerTopBar({ onSearch, ...bar }: BarProps & { onSearch: () => void }) {
  const t = useText();
  return (
    <Bar placement="top" {...bar}>
      <View className="flex-row items-center justify-between pt-safe-offset-3 pr-4 pl-5" pointerEvents="box-none">
        <ZephalWordmark height={32} />
        <IconButton icon={Search} label={t("drawer.searchChats")} variant="outline" size="lg" onPress={onSearch} />
      </View>
    </Bar>
  );
}

type DrawerFooterProps = BarProps & { onAccount: () => void; onNewChat: () => void };

export function DrawerFooter({ onAccount, onNewChat, ...bar }: DrawerFooterProps) {
  const t = useText();
  const { name } = useAccountIdentity();
  return (
    <Bar placement="bottom" {...bar}>
      <View className="flex-row items-center justify-between px-4 pt-3 pb-safe-offset-3" pointerEvents="box-none">
        <FooterPill label={t("drawer.accountSettings", { name })} onPress={onAccount}>
          <View className="p-1">
            <AccountMark size={28} />
          </View>
        </FooterPill>
        <FooterPill label={t("drawer.newChatPill")} onPress={onNewChat}>
          <View className="h-9 flex-row items-center gap-2 px-4">
            <Icon icon={SquarePen} className="size-4.5 text-foreground" />
            <Text
              variant="subhead"
              tone="default"
              numberOfLines={1}
              maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
            >
              {t("drawer.newChatPill")}
            </Text>
          </View>
        </FooterPill>
      </View>
    </Bar>
  );
}

/** Floats over the list, which fades out beneath it. */
function Bar({
  placement,
  height,
  onHeight,
  children,
}: BarProps & { placement: "top" | "bottom"; children: ReactNode }) {
  return (
    <View
      className="absolute inset-x-0 z-1 pl-safe"
      style={{ [placement]: 0 }}
      pointerEvents="box-none"
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
    >
      <EdgeScrim height={height} placement={placement} />
      {children}
    </View>
  );
}
