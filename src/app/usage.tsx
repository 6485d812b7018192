export { UsageSheet as default } from "@/account/usage-sheet";
