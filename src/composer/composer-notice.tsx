/*
 * Draws the notice above the composer and, built on it, the warning about usage limits. The
 * warning takes the user's status from the query cache, picks a notice that isn't dismissed, words
 * it and has it read out. What was dismissed and what was last read out live in a store outside
 * the components, so both outlast a change of chat.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import X from "lucide-react-native/icons/x";
import { useEffect } from "react";
import { Pressable, View } from "react-native";

import type { UsagePeriod } from "@/account/usage";
import { QO } from "@/api/queries";
import { IconButton } from "@/design/controls/icon-button";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { announce } from "@/platform/interaction/announce";
import { accountStore } from "@/utils/stores";

import { usageRefetchInterval, type UsageNotice, usageNoticeOf } from "./usage-notice";

/**
 * The icon takes a class name, while the title takes a tone of `Text`; `as const` keeps those
 * tones literal so that they fit its type.
 */
const TONES = {
  warning: { icon: "text-warning", title: "warning" },
  critical: { icon: "text-destructive", title: "destructive" },
} as const;

type ComposerNoticeProps = {
  title: string;
  tone: keyof typeof TONES;
  /** Screen readers say it whenever it appears. */
  isLive?: boolean;
  accessibilityHint?: string;
  /** Says on a second line what a press does. */
  action?: string;
  onPress?: () => void;
  onDismiss?: () => void;
};

/**
 * Shared by the pressable and the plain form, so that both have the same layout.
 */
const CONTENT = "flex-1 flex-row items-center gap-2.5 py-3 pr-3 pl-4";

/** A short line above the composer. */
export function ComposerNotice({
  title,
  tone,
  isLive = false,
  accessibilityHint,
  action,
  onPress,
  onDismiss,
}: ComposerNoticeProps) {
  const t = useText();
  const look = TONES[tone];
  const content = (
    <>
      <Icon icon={TriangleAlert} className={`size-4 shrink-0 ${look.icon}`} />
      <View className="shrink gap-0.5">
        <Text variant="caption" weight="semibold" tone={look.title}>
          {title}
        </Text>
        {action !== undefined && (
          <Text variant="caption" weight="semibold" tone="default" className="underline">
            {action}
          </Text>
        )}
      </View>
    </>
  );
  // The dismiss button stands beside the pressable and not inside it, so that dismissing doesn't
  // also trigger `onPress`. A live notice gets the role "alert" only in its plain form; a
  // pressable one must remain a button and relies on `aria-live` alone.
  return (
    <View className="px-1 pb-2">
      <View className="flex-row items-center overflow-hidden rounded-[26px] border border-border bg-card/95">
        {onPress ? (
          <Pressable
            className={`${CONTENT} active:opacity-70`}
            role="button"
            aria-live={isLive ? "assertive" : undefined}
            accessibilityHint={accessibilityHint}
            onPress={onPress}
          >
            {content}
          </Pressable>
        ) : (
          <View className={CONTENT} {...(isLive && { role: "alert", "aria-live": "assertive" })}>
            {content}
          </View>
        )}
        {onDismiss && (
          <IconButton
            icon={X}
            label={t("common.dismiss")}
            variant="secondary"
            size="sm"
            className="mr-2"
            iconClassName="size-3.5 text-muted-foreground"
            onPress={onDismiss}
          />
        )}
      </View>
    </View>
  );
}

type ShownUsageNotices = {
  dismissed: ReadonlySet<UsagePeriod>;
  /** What screen readers have said last. Every chat shows the notice again, but need not read it out again. */
  announced: string;
  dismiss: (period: UsagePeriod) => void;
  announceOnce: (title: string) => void;
};

/** Not stored: a dismissed notice returns when the app is started again. */
const useShownUsageNotices = accountStore<ShownUsageNotices>()((set, get) => ({
  dismissed: new Set(),
  announced: "",
  // Builds a new set, because subscribers notice a change by identity: adding to the old one would
  // leave the notice on the screen.
  dismiss: (period) => set(({ dismissed }) => ({ dismissed: new Set([...dismissed, period]) })),
  announceOnce(title) {
    // Compares with the last title only. Going from "8 left" to "7 left" and back to "8 left" is
    // read out three times.
    if (title === get().announced) return;
    set({ announced: title });
    announce(title);
  },
}));

function useTitle(notice: UsageNotice | null): string {
  const t = useText();
  // `notice?.kind` is `undefined` without a notice, which gives the empty title. As there is no
  // default case, the type check can point out a new kind that has no wording yet.
  switch (notice?.kind) {
    case "limitReached":
      return t(`usage.limitReached.${notice.period}`);
    case "queriesLeft":
      return t("composer.usageNotice.queriesLeftToday", { count: notice.count });
    case "percentLeft":
      return t(`usage.percentLeft.${notice.period}`, { percent: notice.percent });
    case undefined:
      return "";
  }
}

/** Warns that a usage limit is near or reached. */
export function ComposerUsageNotice() {
  const t = useText();
  const { dismissed, dismiss, announceOnce } = useShownUsageNotices();
  const { data: status } = useQuery({
    ...QO.UserStatus,
    // Worked out anew from the latest status in the cache, so the pace can change with the usage.
    // Before the first answer the status is `undefined`.
    refetchInterval: ({ state }) => usageRefetchInterval(state.data?.data, Date.now()),
  });
  const notice = usageNoticeOf(status, dismissed);
  const title = useTitle(notice);
  useEffect(() => {
    // An empty title is skipped and leaves `announced` as it is, so a notice that goes away and
    // comes back with the same words stays silent.
    if (title) announceOnce(title);
  }, [announceOnce, title]);
  // Has to come after the hooks above, which must run in the same order in every render, with or
  // without a notice.
  if (!notice) return null;
  return (
    <ComposerNotice
      title={title}
      tone={notice.tone}
      accessibilityHint={t("composer.usageNotice.opensUsageLimits")}
      onPress={() => router.navigate("/(settings)/settings")}
      onDismiss={() => dismiss(notice.period)}
    />
  );
}
