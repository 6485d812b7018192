export { ModelPickerSheet as default } from "@/chat/models/model-picker-sheet";
