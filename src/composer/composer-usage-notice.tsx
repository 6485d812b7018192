/*
 * Shows a notice above the composer when the user's status calls for a usage warning, and leads to
 * the settings on a press. Dismissed periods are kept in a store outside the component, so they
 * stay dismissed when another composer mounts.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";

import type { UsagePeriod } from "@/account/usage";
import { QO } from "@/api/queries";
import { useText } from "@/i18n";

import { ComposerNotice } from "./composer-notice";
import { type UsageNotice, usageNoticeOf } from "./usage-notice";
import { accountStore } from "@/utils/stores";

type DismissedUsageNotices = { labels: ReadonlySet<UsagePeriod>; dismiss(period: UsagePeriod): void };

/** For as long as the app runs. */
export const useDismissedUsageNotices = accountStore<DismissedUsageNotices>()((set) => ({
  labels: new Set(),
  // Copies the set, since a change within the old one would not be seen as a new state.
  dismiss: (period) => set(({ labels }) => ({ labels: new Set([...labels, period]) })),
}));

function useTitle(notice: UsageNotice | null): string {
  const t = useText();
  switch (notice?.kind) {
    case "limitReached":
      return t(`usage.limitReached.${notice.period}`);
    case "queriesLeft":
      return t("composer.usageNotice.queriesLeftToday", { count: notice.count });
    case "percentLeft":
      return t(`usage.percentLeft.${notice.period}`, { percent: notice.percent });
    // The case for no notice; the hook still runs then, and its empty title isn't shown.
    case undefined:
      return "";
  }
}

/** Warns of a limit that is near or reached. */
export function ComposerUsageNotice() {
  const t = useText();
  const { labels, dismiss } = useDismissedUsageNotices();
  const { data: status } = useQuery(QO.UserStatus);
  // Reading `labels` from the store makes a dismissal render this again and choose anew.
  const notice = usageNoticeOf(status, labels);
  const title = useTitle(notice);
  if (!notice) return null;
  return (
    <ComposerNotice
      title={title}
      tone={notice.tone}
      accessibilityHint={t("composer.usageNotice.opensUsageLimits")}
      onPress={() => router.push("/(settings)/settings")}
      onDismiss={() => dismiss(notice.period)}
    />
  );
}
