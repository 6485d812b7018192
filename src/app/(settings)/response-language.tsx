export { ResponseLanguageScreen as default } from "@/account/languages/response-language-screen";
