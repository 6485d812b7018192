import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { useRef } from "react";
import { Pressable, View } from "react-native";

import { QO } from "@/api/queries";
import { useAuth } from "@/api/session";
import { Spinner } from "@/design/controls/spinner";
import { SheetGrabber } from "@/design/dialogs/sheet-grabber";
import { SheetScrollView } from "@/design/lists/sheet-scroll-view";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { getUsageWindows } from "./usage";
import { UsageMeters } from "./usage-meters";

/** How long the sheet takes to close. The settings open after that. */
const SHEET_CLOSE_MS = 250;

function openSettings() {
  if (useAuth.getState().state.kind === "authenticated") router.navigate("/(settings)/settings");
}

export function UsageSheet() {
  const t = useText();
  // Without this a double tap would go back twice, and close the screen beneath too.
  const isLeaving = useRef(false);

  function leaveForSettings() {
    if (isLeaving.current) return;
    isLeaving.current = true;
    router.back();
    setTimeout(openSettings, SHEET_CLOSE_MS);
  }

  return (
    <View className="flex-1 bg-card">
      <SheetGrabber />
      <Pressable
        role="link"
        accessibilityHint={t("usage.opensSettings")}
        hitSlop={4}
        className="flex-row items-center justify-between gap-3 px-5 py-2 active:opacity-60"
        onPress={leaveForSettings}
      >
        <Text variant="subhead" weight="semibold" tone="muted" numberOfLines={1} className="shrink">
          {t("usage.planUsageLimits")}
        </Text>
        <Icon icon={ChevronRight} className="size-4.5 text-muted-foreground" />
      </Pressable>
      <SheetScrollView label={t("app.titles.usage")} contentContainerClassName="gap-3 px-5 pt-3 pb-safe">
        <Usage />
      </SheetScrollView>
    </View>
  );
}

function Usage() {
  const t = useText();
  const { data: status, isLoading, isError, isPaused } = useQuery(QO.UserStatus);
  if (isLoading) {
    return (
      <View className="items-center py-10">
        <Spinner />
      </View>
    );
  }
  if (status && getUsageWindows(status).length > 0) return <UsageMeters status={status} />;
  // Without a connection the query neither loads nor fails, but is paused.
  const hasFailed = isError || (!status && isPaused);
  return (
    <Text variant="subhead" tone="muted" className="py-8 text-center" accessibilityLiveRegion="polite">
      {t(hasFailed ? "usage.loadFailed" : "usage.noMeteredUsage")}
    </Text>
  );
}
