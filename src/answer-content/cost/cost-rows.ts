/*
 * Turns the usage recorded for an answer into the rows of a cost list. `costRows` drops tools
 * without queries, puts the rest in order and names each by the models it called, or by the tool
 * itself if no model is left to name. `totalQueries` supplies the whole that shares are measured
 * against, and `hasCost` tells callers whether there is anything to show. Usage may be undefined
 * throughout, which counts as no cost.
 */
import type { TextModel } from "@/api/models";
import type { TurnUsage } from "@/api/records";
import type { Translate } from "@/i18n";
import { en } from "@/i18n/en";
import { readableName } from "@/i18n/find-text";
import { findMediaModel } from "@/models/media-models";
import { ownValue } from "@/utils/own-value";

/**
 * Taken from the keys of the English texts, so a label without a text there doesn't compile.
 */
export type ToolLabel = keyof typeof en.chat.cost.tools;

/** The server's tools under the names that users read. */
export const COST_TOOL_LABELS: Readonly<Record<string, ToolLabel>> = {
  llm_process: "response",
  web_search_tool: "webSearch",
  deep_research_web_search_tool: "deepResearchSearch",
  researcher_agent_tool: "researchAgent",
  dump_finding_tool: "researchNotes",
  report_generation_tool: "reportGeneration",
  feedback_questions_tool: "clarifyingQuestions",
  image_generation_tool: "imageGeneration",
  video_generation_tool: "videoGeneration",
  rag_tool: "documentSearch",
  read_file_tool: "fileRead",
  chat_search_tool: "chatSearch",
  get_search_history_tool: "searchHistory",
  chatbot_tool: "chatbot",
  retrieve_memory_tool: "memoryRecall",
  store_memory_tool: "memorySave",
  user_memory_tool: "userMemory",
  data_analysis_tool: "dataAnalysis",
  create_todo_tool: "todoCreate",
  get_todo_tool: "todoRead",
  mark_todo_tool: "todoMark",
  update_todo_tool: "todoUpdate",
  craft_tool: "craft",
  create_craft_file_tool: "craftFileCreate",
  str_replace_craft_tool: "craftEdit",
  read_craft_file_tool: "craftFileRead",
  present_craft_file_tool: "craftPreview",
};

/**
 * Its row reports one call whatever the usage says.
 */
const RESPONSE_TOOL = "llm_process";
const MEDIA_TOOLS = ["image_generation_tool", "video_generation_tool"];

export type CostRow = {
  /** The tool's name at the server. */
  key: string;
  /**
   * Model labels joined by commas, or the tool's name if there are none.
   */
  label: string;
  toolLabel?: ToolLabel;
  modelIcon?: string;
  calls: number;
  queries: number;
  /** In percent of all queries. */
  share: number;
};

/**
 * An id found in no list becomes a label without an icon.
 */
type NamedModel = Pick<TextModel, "label"> & { icon?: string };

/** "web_fetch_tool" reads "Web fetch". */
const nameOfTool = (tool: string) => readableName(tool.replace(/_tool$/, ""));

/**
 * Makes ids and names comparable: "Web fetch" and "web-fetch" both become "webfetch".
 */
const lettersOf = (name: string) => name.toLowerCase().replace(/[^a-z0-9]/g, "");

/** The models that a tool called, without those that only repeat its name. */
function modelsOf(tool: string, ids: readonly string[], catalogue: readonly TextModel[]): NamedModel[] {
  const toolLabel = ownValue(COST_TOOL_LABELS, tool);
  // English in any app language, because it is compared with ids and not shown. For
  // "web_fetch_tool" it is "webfetch", so an id such as "web-fetch-1" is left out.
  const toolName = lettersOf(toolLabel ? en.chat.cost.tools[toolLabel] : nameOfTool(tool));
  return ids
    .filter((id) => !lettersOf(id).includes(toolName))
    .flatMap((id) => {
      // The catalogue wins over the media models if both know the id.
      const model = catalogue.find((entry) => entry.id === id) ?? findMediaModel(id);
      if (model) return [model];
      // An unknown id is shown as it is, except for media tools: their row then falls back to the
      // tool's name.
      return MEDIA_TOOLS.includes(tool) ? [] : [{ label: id }];
    });
}

export const totalQueries = (usage: TurnUsage | undefined): number => usage?.totals?.queries ?? 0;

/** What each tool has cost, the dearest first. */
export function costRows(usage: TurnUsage | undefined, catalogue: readonly TextModel[], t: Translate): CostRow[] {
  // The recorded total, not the sum of the rows, so shares need not add up to 100. With 30 of 120
  // queries a tool's share is 25; without a total it is 0.
  const total = totalQueries(usage);
  return Object.entries(usage?.tools ?? {})
    .map(([tool, { queries = 0, calls = 1, models = [] }]) => ({ tool, queries, calls, models }))
    .filter(({ queries }) => queries > 0)
    .sort((one, other) => other.queries - one.queries)
    .map(({ tool, queries, calls, models }) => {
      const toolLabel = ownValue(COST_TOOL_LABELS, tool);
      const named = modelsOf(tool, models, catalogue);
      return {
        key: tool,
        label:
          named.map(({ label }) => label).join(", ") ||
          (toolLabel ? t(`chat.cost.tools.${toolLabel}`) : nameOfTool(tool)),
        toolLabel,
        modelIcon: named.find(({ icon }) => icon)?.icon,
        calls: tool === RESPONSE_TOOL ? 1 : calls,
        queries,
        share: total > 0 ? (queries / total) * 100 : 0,
      };
    });
}

/**
 * A tool with queries is enough, even if the totals are missing.
 */
export const hasCost = (usage: TurnUsage | undefined): boolean =>
  totalQueries(usage) > 0 || Object.values(usage?.tools ?? {}).some(({ queries = 0 }) => queries > 0);
