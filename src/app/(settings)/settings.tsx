export { SettingsScreen as default } from "@/account/settings/settings-screen";
