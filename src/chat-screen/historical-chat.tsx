import { useQuery } from "@tanstack/react-query";
import { useEffect, useState, type ReactNode } from "react";
import { View } from "react-native";

import { describeError } from "@/api/errors";
import { QO } from "@/api/queries";
import { useUnsavedExchanges } from "@/chat/store/unsaved-exchanges";
import { treeFromThread } from "@/chat/tree/saved-thread";
import { findOpenChat } from "@/chat/turn/open-chat";
import { Button } from "@/design/controls/button";
import { isDrawerIdle, useDrawer } from "@/design/panels/drawer-state";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { ownValue } from "@/utils/own-value";

import { ZephalChat } from "./zephal-chat";

const MAX_DRAWER_WAIT_MS = 1000;

type HistoricalChatProps = {
  id: string;
  projectId?: string;
  /** As for `ZephalChat`. */
  readOnlyFooter?: ReactNode;
};

/** A saved chat. */
export const HistoricalChat = (props: HistoricalChatProps) => <SavedChat key={props.id} {...props} />;

function SavedChat({ id, ...props }: HistoricalChatProps) {
  const { data, error, isPaused, refetch } = useQuery({
    ...QO.ChatHistoryById(id),
    // The server may have finished an answer that was cut off here, for example when the app ended.
    refetchOnMount: () => (ownValue(useUnsavedExchanges.getState().chats, id)?.local.length ? "always" : true),
  });
  const isReady = useDrawerHasRested();
  const saved = isReady && data ? treeFromThread(data.thread) : undefined;
  const [isInMemory] = useState(() => findOpenChat(id)?.chatStore.getState().isThreadLoading === false);
  // Without a connection the query is paused. It goes on by itself later, so there is no button for another try.
  const failure = isPaused ? new Error("Offline") : error;
  if (failure && !data && !isInMemory) {
    return <LoadFailure error={failure} onRetry={isPaused ? undefined : () => void refetch()} />;
  }
  return <ZephalChat chatId={id} saved={saved} {...props} />;
}

/** A long chat is built once the drawer has closed, so that its motion stays smooth, or after a second at most. */
function useDrawerHasRested(): boolean {
  const isIdle = useDrawer(isDrawerIdle);
  const [hasRested, setRested] = useState(isIdle);
  if (isIdle && !hasRested) setRested(true);
  useEffect(() => {
    if (hasRested) return;
    const timer = setTimeout(() => setRested(true), MAX_DRAWER_WAIT_MS);
    return () => clearTimeout(timer);
  }, [hasRested]);
  return hasRested;
}

function LoadFailure({ error, onRetry }: { error: unknown; onRetry?: () => void }) {
  const t = useText();
  return (
    <View className="flex-1 items-center justify-center gap-2 bg-background px-8">
      <Text variant="body" weight="medium" tone="default" className="text-center">
        {t("chat.loadFailed")}
      </Text>
      <Text variant="subhead" tone="muted" className="text-center">
        {describeError(error)}
      </Text>
      {onRetry && (
        <Button label={t("common.tryAgain")} variant="secondary" size="sm" className="mt-2" onPress={onRetry} />
      )}
    </View>
  );
}
