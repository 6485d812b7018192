export { MessageCostSheet as default } from "@/answer-content/cost/message-cost-sheet";
