import type { ErrorBoundaryProps } from "expo-router";
import { useEffect, type ReactNode } from "react";
import { ScrollView } from "react-native";

import { Button } from "@/design/controls/button";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { logger } from "@/utils/logger";
import { forgetStoredQueries } from "@/utils/stored-queries";

/** A screen that shows an error and a button to try again. */
export function FailureView({
  message,
  onRetry,
  children,
}: {
  message: string;
  onRetry: () => void;
  children?: ReactNode;
}) {
  const t = useText();
  return (
    <ScrollView
      className="bg-background"
      contentContainerClassName="grow items-center justify-center gap-2 px-8 py-safe-offset-4"
    >
      <Text variant="body" tone="default" className="mb-2 text-center">
        {message}
      </Text>
      <Button label={t("common.tryAgain")} onPress={() => onRetry()} />
      {children}
    </ScrollView>
  );
}

/**
 * The router shows this in place of a layout or screen that has thrown while rendering. Trying again first removes the
 * stored responses, because one of them may be the cause.
 */
export function ErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  const t = useText();
  useEffect(() => logger.error(error, "ERROR/APP/RENDER_FAILED"), [error]);

  function restart() {
    forgetStoredQueries();
    void retry();
  }
  return <FailureView message={t("app.somethingWentWrong")} onRetry={restart} />;
}
