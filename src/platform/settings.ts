/**
 * The settings of this build, from environment variables; `.env` holds those for development. The bundler replaces each
 * `process.env.EXPO_PUBLIC_…` by its value, so the names can't be computed.
 */
export const VEXOR_BASE_URL = process.env.EXPO_PUBLIC_VEXOR_BASE_URL ?? "";
export const ZEPHAL_WEB_BASE_URL = process.env.EXPO_PUBLIC_ZEPHAL_WEB_BASE_URL ?? "";
export const CLOUD_FUNCTION_BASE_URL = process.env.EXPO_PUBLIC_CLOUD_FUNCTION_BASE_URL ?? "";
export const CRAFT_WEBSITE_URL = process.env.EXPO_PUBLIC_CRAFT_WEBSITE_URL ?? "";
export const MODEL_CATALOG_URL = process.env.EXPO_PUBLIC_MODEL_CATALOG_URL ?? "";
export const ZEPHAL_ICON_URL = process.env.EXPO_PUBLIC_ZEPHAL_ICON_URL ?? "";
export const MEDIA_ICON_BASE_URL = process.env.EXPO_PUBLIC_MEDIA_ICON_BASE_URL ?? "";
/** Images and videos in answers load without a tap from these hosts and from the server's. */
export const MEDIA_HOSTS = (process.env.EXPO_PUBLIC_MEDIA_HOSTS ?? "").split(/[\s,]+/).filter(Boolean);
export const PRIVACY_POLICY_URL = process.env.EXPO_PUBLIC_PRIVACY_POLICY_URL ?? "";
export const TERMS_URL = process.env.EXPO_PUBLIC_TERMS_URL ?? "";
export const FEEDBACK_URL = process.env.EXPO_PUBLIC_FEEDBACK_URL ?? "";
export const APP_SHARE_URL = process.env.EXPO_PUBLIC_APP_SHARE_URL ?? "";
export const STORE_URL = process.env.EXPO_PUBLIC_STORE_URL ?? "";
export const OFFICE_VIEWER_BASE_URL = process.env.EXPO_PUBLIC_OFFICE_VIEWER_BASE_URL ?? "";
export const DOCUMENT_VIEWER_BASE_URL = process.env.EXPO_PUBLIC_DOCUMENT_VIEWER_BASE_URL ?? "";
export const FAVICON_BASE_URL = process.env.EXPO_PUBLIC_FAVICON_BASE_URL ?? "";
export const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL ?? "";
export const FIREBASE_API_KEY = process.env.EXPO_PUBLIC_FIREBASE_API_KEY ?? "";
export const FIREBASE_PROJECT_ID = process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID ?? "";
export const FIREBASE_APP_ID = process.env.EXPO_PUBLIC_FIREBASE_APP_ID ?? "";
export const FIREBASE_AUTH_EMULATOR_URL = process.env.EXPO_PUBLIC_FIREBASE_AUTH_EMULATOR_URL ?? "";
export const GOOGLE_WEB_CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ?? "";
export const FACEBOOK_APP_ID = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID ?? "";
export const CLARITY_PROJECT_ID = process.env.EXPO_PUBLIC_CLARITY_PROJECT_ID ?? "";
export const REVALIDATION_SECRET = process.env.EXPO_PUBLIC_REVALIDATION_SECRET ?? "";

/** "1.2.0", as the store shows it. */
export const ZEPHAL_VERSION = process.env.EXPO_PUBLIC_APP_VERSION ?? "0.0.0";
export const APP_VERSION_WITH_BUILD = `${ZEPHAL_VERSION} (${process.env.EXPO_PUBLIC_APP_BUILD ?? "0"})`;

/** In an internal build the user can choose another server. */
export const IS_INTERNAL_BUILD = __DEV__ || process.env.EXPO_PUBLIC_INTERNAL_BUILD === "1";
