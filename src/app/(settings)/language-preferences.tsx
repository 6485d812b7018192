export { LanguagePreferencesScreen as default } from "@/account/languages/language-preferences-screen";
