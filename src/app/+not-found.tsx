export { UnknownAddress as default } from "@/shell/signed-in/unknown-address";
