export { ModelPickerSheet as default } from "@/models/model-picker-sheet";
