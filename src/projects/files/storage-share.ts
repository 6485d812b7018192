import { formatStorage } from "@/api/attachments";
import type { StorageInfo } from "@/api/records";
import { t } from "@/i18n";

/** "1.5 GB of 5 GB used", or only "1.5 GB" if there is no limit. */
export function storageText({ used, limit }: StorageInfo): string {
  const amount = formatStorage(used);
  return limit ? t("vault.storageUsed", { used: amount, limit: formatStorage(limit) }) : amount;
}

/** In whole percent, and 0 if the limit is unknown. */
export function storageShare({ used, limit = 0 }: StorageInfo): number {
  return limit > 0 ? Math.min(100, Math.round((used / limit) * 100)) : 0;
}

export function storageTone(percent: number): "success" | "warning" | "destructive" {
  if (percent >= 90) return "destructive";
  return percent >= 50 ? "warning" : "success";
}
