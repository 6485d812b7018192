import { useIsRestoring, useQueryClient } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";

import { bindAuth } from "./app-session";

/** Starts the session once the stored server-state cache is back: it may hold the user's status. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  const isRestoring = useIsRestoring();
  useEffect(() => (isRestoring ? undefined : bindAuth(queryClient)), [queryClient, isRestoring]);
  return children;
}
