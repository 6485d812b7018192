export { SettingsLayout as default, unstable_settings } from "@/shell/signed-in/settings-layout";
