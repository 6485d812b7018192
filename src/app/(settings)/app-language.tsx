export { AppLanguageScreen as default } from "@/account/languages/app-language-screen";
