export { Gallery as default } from "@/design/gallery";
