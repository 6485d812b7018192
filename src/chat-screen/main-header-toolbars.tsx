import { Stack } from "expo-router";
import ArrowLeft from "lucide-react-native/icons/arrow-left";
import EllipsisVertical from "lucide-react-native/icons/ellipsis-vertical";
import Menu from "lucide-react-native/icons/menu";
import SquarePen from "lucide-react-native/icons/square-pen";
import { useRef } from "react";
import { View } from "react-native";

import { AccountAvatar } from "@/account/account-avatar";
import { IconButton, type IconButtonProps } from "@/design/controls/icon-button";
import { backToChat } from "@/design/header/back-to-chat";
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

const FloatingButton = (props: IconButtonProps) => <IconButton variant="outline" size="lg" {...props} />;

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
      {onNewChat && <FloatingButton icon={SquarePen} label={t("drawer.header.newChat")} onPress={onNewChat} />}
      <FloatingButton
        ref={optionsButton}
        icon={EllipsisVertical}
        label={t("drawer.header.chatOptions")}
        onPress={() => menu.openOver(optionsButton.current)}
      />
    </View>
  );
  const account = onAccount && (() => <AccountAvatar size={44} variant="button" onPress={onAccount} />);
  const headerLeft = () =>
    onOpenDrawer ? (
      <FloatingButton icon={Menu} label={t("drawer.header.openMenu")} onPress={onOpenDrawer} />
    ) : (
      <FloatingButton icon={ArrowLeft} label={t("common.back")} onPress={backToChat} />
    );

  return (
    <>
      <Stack.Screen options={{ headerLeft, headerRight: chatId === undefined ? account : chatButtons }} />
      <ChatOptionsMenu menu={menu} title={title} {...options} />
    </>
  );
}
