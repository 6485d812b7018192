export { AUTH_ERROR_KEYS } from "./auth-errors";
export { AuthProvider } from "./auth-provider";
export type { AuthUser } from "./auth-service";
export type { AuthState } from "./auth-state";
export type { AuthStore } from "./create-session";
export { bindAuth, useAuth } from "./app-session";
