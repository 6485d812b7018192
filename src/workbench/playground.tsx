export { Playground as default } from "@/conversation/playground/playground";
