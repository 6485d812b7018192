import type { StorageInfo } from "@/api/records";

/** In whole percent, and 0 if the limit is unknown. */
export function storageShare({ used, limit = 0 }: StorageInfo): number {
  return limit > 0 ? Math.min(100, Math.round((used / limit) * 100)) : 0;
}

export function storageTone(percent: number): "success" | "warning" | "destructive" {
  if (percent >= 90) return "destructive";
  return percent >= 50 ? "warning" : "success";
}
