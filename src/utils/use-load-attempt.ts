import { onlineManager } from "@tanstack/react-query";
import { useEffect, useState } from "react";

type LoadAttempt = {
  /** As a key, it has what is missing loaded anew. */
  attempt: number;
  isMissing: boolean;
  settle: (outcome: "loaded" | "missing") => void;
};

/** For pictures and videos: one that is missing is asked for again once the connection is back. */
export function useLoadAttempt(isMissingAtFirst = false): LoadAttempt {
  const [attempt, setAttempt] = useState(0);
  const [isMissing, setMissing] = useState(isMissingAtFirst);
  useEffect(() => {
    if (!isMissing) return;
    return onlineManager.subscribe((isOnline) => {
      if (!isOnline) return;
      setAttempt((count) => count + 1);
      setMissing(isMissingAtFirst);
    });
  }, [isMissing, isMissingAtFirst]);
  return { attempt, isMissing, settle: (outcome) => setMissing(outcome === "missing") };
}
