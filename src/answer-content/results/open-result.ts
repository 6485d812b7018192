/*
 * Records which kind of result was pressed, then opens its address without waiting, and hands a
 * failure to open it to the logger.
 */
import { openLink } from "@/platform/links/open-link";
import { analytics } from "@/utils/analytics";
import { logger } from "@/utils/logger";

export function openResult(address: string, kind: "products" | "services"): void {
  analytics.track({
    name: kind === "products" ? "chat_product_card_link_external" : "chat_service_card_link_external",
  });
  void openLink(address, (failure) => logger.error(failure, "ERROR/CHAT/GRAVITY_RESULT_OPEN_FAILED"));
}
