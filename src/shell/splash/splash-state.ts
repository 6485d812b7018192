// LEAD: the state moved to "@/utils/splash-state" (the composer's greeting, which stands below the shell, needs it).
// Please import it from there and delete this file.
export * from "@/utils/splash-state";
