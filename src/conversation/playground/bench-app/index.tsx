import "@/global.css";

export { StreamBench as default } from "../stream-bench";
