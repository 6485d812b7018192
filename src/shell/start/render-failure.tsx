import type { ErrorBoundaryProps } from "expo-router";
import { useEffect } from "react";

import { useText } from "@/i18n";
import { logger } from "@/utils/logger";

import { FailureView } from "./failure-view";

/** The router shows this in place of a layout or screen that failed to draw. */
export function ErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  const t = useText();
  useEffect(() => logger.error(error, "ERROR/APP/RENDER_FAILED"), [error]);
  return <FailureView message={t("app.somethingWentWrong")} onRetry={() => void retry()} />;
}
