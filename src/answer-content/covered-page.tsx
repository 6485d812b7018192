import { Suspense, useState, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";

import { ListError, ListLoading } from "@/design/lists/list-states";

type LoadEvents = { onLoad: () => void; onError: () => void };

type CoveredPageProps = {
  /** Renders the web view, which fills its parent. Undefined if there is no address: the failure shows at once then. */
  renderPage: ((events: LoadEvents) => ReactNode) | undefined;
  failure: string;
  /** Starts again: the caller renders this view with a new `key`. */
  onRetry: () => void;
};

/** A web page behind a placeholder until it has loaded. */
export function CoveredPage({ renderPage, failure, onRetry }: CoveredPageProps) {
  const [state, setState] = useState<"loading" | "ready" | "failed">(renderPage ? "loading" : "failed");
  return (
    <View className="flex-1">
      <Suspense>
        {renderPage?.({
          // Web views report a page that has failed as loaded too.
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
