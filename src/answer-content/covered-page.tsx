import { Suspense, useState, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";

import { ListError, ListLoading } from "@/design/lists/list-states";

type LoadEvents = { onLoad: () => void; onError: () => void };

type CoveredPageProps = {
  /** Draws the page, which fills its parent. What has no address has no page, and fails at once. */
  page: ((events: LoadEvents) => ReactNode) | undefined;
  failure: string;
  /** Shows the page once more, from the start. */
  onRetry: () => void;
};

/** A page of the web that is covered until it has loaded. */
export function CoveredPage({ page, failure, onRetry }: CoveredPageProps) {
  const [state, setState] = useState<"loading" | "ready" | "failed">(page ? "loading" : "failed");
  return (
    <View className="flex-1">
      <Suspense>
        {page?.({
          // A page that failed is reported as loaded as well.
          onLoad: () => setState((before) => (before === "failed" ? before : "ready")),
          onError: () => setState("failed"),
        })}
      </Suspense>
      {state !== "ready" && (
        <View className="justify-center bg-background" style={StyleSheet.absoluteFill}>
          {state === "loading" ? (
            <ListLoading className="pt-0" />
          ) : (
            <ListError className="pt-0" message={failure} onRetry={onRetry} />
          )}
        </View>
      )}
    </View>
  );
}
