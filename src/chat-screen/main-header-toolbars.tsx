import { Stack } from "expo-router";
import EllipsisVertical from "lucide-react-native/icons/ellipsis-vertical";
import Menu from "lucide-react-native/icons/menu";
import SquarePen from "lucide-react-native/icons/square-pen";
import { useRef } from "react";
import { View } from "react-native";

import { AccountAvatar } from "@/account/account-avatar";
import { CircleButton } from "@/design/controls/circle-button";
import { useHeaderMenu } from "@/design/header/header-menu";
import { useText } from "@/i18n";

import { ChatOptionsMenu, type ChatOptions } from "./chat-options-menu";

type MainHeaderToolbarsProps = ChatOptions & {
  chatId: string | undefined;
  title: string | undefined;
  onOpenDrawer?: () => void;
  onAccount?: () => void;
  onNewChat?: () => void;
};

/** Fills the sides of the route's header, which has no title. */
export function MainHeaderToolbars({
  chatId,
  title,
  onOpenDrawer,
  onAccount,
  onNewChat,
  ...options
}: MainHeaderToolbarsProps) {
  const t = useText();
  const menu = useHeaderMenu();
  const optionsButton = useRef<View>(null);

  const chatButtons = () => (
    <View className="flex-row gap-2">
      {onNewChat && <CircleButton icon={SquarePen} label={t("drawer.header.newChat")} onPress={onNewChat} />}
      <CircleButton
        ref={optionsButton}
        icon={EllipsisVertical}
        label={t("drawer.header.chatOptions")}
        onPress={() => menu.openOver(optionsButton.current)}
      />
    </View>
  );
  const account = onAccount && (() => <AccountAvatar size={44} variant="button" onPress={onAccount} />);
  const drawer = onOpenDrawer && {
    headerLeft: () => <CircleButton icon={Menu} label={t("drawer.header.openMenu")} onPress={onOpenDrawer} />,
  };

  return (
    <>
      <Stack.Screen options={{ ...drawer, headerRight: chatId === undefined ? account : chatButtons }} />
      <ChatOptionsMenu menu={menu} title={title} {...options} />
    </>
  );
}
