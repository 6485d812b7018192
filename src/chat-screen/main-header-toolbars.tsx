/*
 * Puts the round buttons into the native header of the current route and renders the options menu
 * that one of them opens. The left side opens the drawer when a handler for it is given and
 * otherwise goes back to the chat. The right side depends on whether there is a chat yet: its
 * buttons if so, else the account avatar. Handlers that aren't named here pass through to the
 * menu.
 */
import { Stack } from "expo-router";
import { useState } from "react";
import { View } from "react-native";

import { AccountAvatar } from "@/account/account-avatar";
import { IconButton, type IconButtonProps } from "@/design/controls/icon-button";
import { backToChat } from "@/design/header/back-to-chat";
import { ICONS } from "@/design/header/icons";
import { readPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { useText } from "@/i18n";

import { ChatOptionsMenu, type ChatOptions } from "./chat-options-menu";

type MainHeaderToolbarsProps = ChatOptions & {
  chatId: string | undefined;
  title: string | undefined;
  onOpenDrawer?: () => void;
  onAccount?: () => void;
  onNewChat?: () => void;
};

/**
 * The props are spread last, so a caller can still override the variant and the size.
 */
const FloatingButton = (props: IconButtonProps) => <IconButton variant="outline" size="lg" {...props} />;

/** The buttons at both sides of the route's header. */
export function MainHeaderToolbars({
  chatId,
  title,
  onOpenDrawer,
  onAccount,
  onNewChat,
  ...options
}: MainHeaderToolbarsProps) {
  const t = useText();
  // Where the menu was pressed open; null again once it closes.
  const [menu, setMenu] = useState<HoldMenuAnchor | null>(null);

  const chatButtons = () => (
    <View className="flex-row gap-2">
      {onNewChat && <FloatingButton icon={ICONS.newChat} label={t("drawer.header.newChat")} onPress={onNewChat} />}
      <FloatingButton
        icon={ICONS.menu}
        label={t("drawer.header.chatOptions")}
        onPress={(event) => setMenu(readPress(event))}
      />
    </View>
  );
  // Stays undefined without a handler, so a project's new chat gets nothing on the right.
  const account = onAccount && (() => <AccountAvatar size={44} variant="button" onPress={onAccount} />);
  const headerLeft = () =>
    onOpenDrawer ? (
      <FloatingButton icon={ICONS.drawer} label={t("drawer.header.openMenu")} onPress={onOpenDrawer} />
    ) : (
      <FloatingButton icon={ICONS.back} label={t("common.back")} onPress={backToChat} />
    );

  return (
    <>
      <Stack.Screen options={{ headerLeft, headerRight: chatId === undefined ? account : chatButtons }} />
      <ChatOptionsMenu anchor={menu} title={title} onClose={() => setMenu(null)} {...options} />
    </>
  );
}
