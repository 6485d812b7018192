import { onlineManager } from "@tanstack/react-query";
import { useEffect, useState } from "react";

type LoadAttempt = {
  /** Use it as the view's `key`: a new number makes it load again. */
  attempt: number;
  isMissing: boolean;
  /** Call it when the view has loaded or failed to. */
  settle: (outcome: "loaded" | "missing") => void;
};

/** For images and videos: loads one that failed again once the connection is back. */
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
