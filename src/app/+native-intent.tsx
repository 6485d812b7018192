export { handleLink as redirectSystemPath } from "@/shell/signed-in/links";
