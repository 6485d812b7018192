export { takeLink as redirectSystemPath } from "@/shell/signed-in/links";
