/*
 * Shows the craft held in `useOpenCraft`, either as code or running, with a header to switch, copy
 * and share. `CraftScreen` handles the case that nothing is open, and `CraftViewer` decides
 * between the two views. The header owns the menu and the sharing, while the choice of view stays
 * in the viewer and reaches the header as `isPreview` and `onToggle`. As the card updates the
 * store, the code grows here and gives way to the preview once the craft is done.
 */
import { Stack } from "expo-router";
import { useState } from "react";
import { ScrollView, View } from "react-native";

import { MO } from "@/api/mutations";
import { shareLink } from "@/design/dialogs/share-link";
import { useMutationWithAlert } from "@/design/dialogs/use-mutation-with-alert";
import { HeaderButton } from "@/design/header/header-button";
import { ICONS } from "@/design/header/icons";
import { HoldMenu, readPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { ChatMarkdown } from "@/markdown/chat-markdown";
import { analytics } from "@/utils/analytics";
import { copyMessage } from "@/utils/copy-message";

import { canPreview, codeMarkdown } from "./craft-kinds";
import { CraftPreview } from "./craft-preview";
import { useOpenCraft, type OpenCraft } from "./open-craft";

/** A craft on a page of its own: its code while it is being written, then the running craft. */
export function CraftScreen() {
  const t = useText();
  const open = useOpenCraft((state) => state.open);
  // The store starts empty, so the screen can be reached without a craft.
  if (open) return <CraftViewer open={open} />;
  return (
    <View className="flex-1 items-center justify-center px-8">
      <Text variant="body" tone="muted" className="text-center">
        {t("chat.craft.unavailable")}
      </Text>
    </View>
  );
}

function CraftViewer({ open }: { open: OpenCraft }) {
  const { craft, isStreaming } = open;
  // Records only the wish to see code. The preview is the default wherever there is one.
  const [isCodeChosen, setCodeChosen] = useState(false);
  const hasPreview = canPreview(craft);
  // Derived, not stored, so a craft that is finished switches to its preview by itself. Until then
  // `hasPreview` is false and no toggle is offered.
  const isPreview = hasPreview && !isCodeChosen;

  function toggle() {
    analytics.track({ name: isPreview ? "view_craft_code" : "view_craft_preview" });
    // With the preview on screen this chooses the code, otherwise it goes back to the preview.
    setCodeChosen(isPreview);
  }

  return (
    <>
      <CraftHeader open={open} isPreview={isPreview} onToggle={hasPreview ? toggle : undefined} />
      {isPreview ? (
        <CraftPreview craft={craft} />
      ) : (
        <ScrollView className="flex-1" contentContainerClassName="px-4 pt-2 pb-safe-offset-4">
          <ChatMarkdown isStreaming={isStreaming}>{codeMarkdown(craft)}</ChatMarkdown>
        </ScrollView>
      )}
    </>
  );
}

type CraftHeaderProps = {
  open: OpenCraft;
  isPreview: boolean;
  /** Switches between code and preview. Undefined if there is no preview. */
  onToggle?: () => void;
};

function CraftHeader({ open, isPreview, onToggle }: CraftHeaderProps) {
  const t = useText();
  const { chatId, craft, index, messageId } = open;
  // Where the menu opens; null keeps it closed.
  const [menu, setMenu] = useState<HoldMenuAnchor | null>(null);
  // Sharing takes two steps: the server creates the address, then the system is asked to share it.
  // A failure shows the given text instead.
  const share = useMutationWithAlert(MO.CraftShare, "chat.craft.shareFailed", (address) => {
    analytics.track({ name: "craft_share_create" });
    shareLink(address);
  });

  // Copies the bare code, without the fence that `codeMarkdown` puts around it.
  function copyCode() {
    analytics.track({ name: "copy_craft_window" });
    copyMessage(craft.content);
  }

  function shareCraft() {
    const { content, identifier, language, title, type } = craft;
    // The server gets the craft's place in the chat as well as the craft itself, with its content
    // apart from its attributes.
    share.mutate({ chatId, index, messageId, craft: { attributes: { identifier, language, title, type }, content } });
  }

  // A function, because the header's `headerRight` option expects one to render.
  const buttons = () => (
    <View className="flex-row items-center gap-3">
      {onToggle && (
        <HeaderButton
          icon={isPreview ? ICONS.code : ICONS.preview}
          label={t(isPreview ? "chat.craft.showCode" : "chat.craft.showPreview")}
          onPress={onToggle}
        />
      )}
      <HeaderButton icon={ICONS.menu} label={t("chat.craft.options")} onPress={(event) => setMenu(readPress(event))} />
    </View>
  );

  // The title and buttons go into the navigation header, so only the menu is drawn here. Sharing
  // is disabled until the craft is done, and while an earlier request is running so that a second
  // press can't send another. Copying is possible at any time.
  return (
    <>
      <Stack.Screen options={{ title: craft.title, headerRight: buttons }} />
      <HoldMenu
        anchor={menu}
        rows={[
          { icon: "copy", label: t("chat.craft.copyCode"), onPress: copyCode },
          {
            icon: "share",
            label: t("chat.craft.shareLink"),
            disabled: craft.status !== "done" || share.isPending,
            onPress: shareCraft,
          },
        ]}
        onClose={() => setMenu(null)}
      />
    </>
  );
}
