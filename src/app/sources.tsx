export { SourcesSheet as default } from "@/answer-content/sources/sources-sheet";
