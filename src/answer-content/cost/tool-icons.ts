import Bot from "lucide-react-native/icons/bot";
import Brain from "lucide-react-native/icons/brain";
import ChartLine from "lucide-react-native/icons/chart-line";
import ClipboardList from "lucide-react-native/icons/clipboard-list";
import Code from "lucide-react-native/icons/code";
import FileSearch from "lucide-react-native/icons/file-search";
import FileText from "lucide-react-native/icons/file-text";
import Globe from "lucide-react-native/icons/globe";
import Picture from "lucide-react-native/icons/image";
import ListTodo from "lucide-react-native/icons/list-todo";
import Question from "lucide-react-native/icons/message-circle-question-mark";
import ScrollText from "lucide-react-native/icons/scroll-text";
import Search from "lucide-react-native/icons/search";
import Telescope from "lucide-react-native/icons/telescope";
import Video from "lucide-react-native/icons/video";

import type { IconGlyph } from "@/design/text/icon";

import type { ToolLabel } from "./cost-rows";

/**
 * The type demands an entry for each label but "response". Callers must rule that one out, along
 * with an undefined label, before they look up an icon.
 */
export const COST_TOOL_ICONS: Readonly<Record<Exclude<ToolLabel, "response">, IconGlyph>> = {
  webSearch: Globe,
  deepResearchSearch: Globe,
  researchAgent: Telescope,
  researchNotes: ClipboardList,
  reportGeneration: ScrollText,
  clarifyingQuestions: Question,
  imageGeneration: Picture,
  videoGeneration: Video,
  documentSearch: FileSearch,
  fileRead: FileText,
  chatSearch: Search,
  searchHistory: Search,
  chatbot: Bot,
  memoryRecall: Brain,
  memorySave: Brain,
  userMemory: Brain,
  dataAnalysis: ChartLine,
  todoCreate: ListTodo,
  todoRead: ListTodo,
  todoMark: ListTodo,
  todoUpdate: ListTodo,
  craft: Code,
  craftFileCreate: Code,
  craftEdit: Code,
  craftFileRead: Code,
  craftPreview: Code,
};
