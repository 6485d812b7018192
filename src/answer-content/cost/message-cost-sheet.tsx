/*
 * Draws the sheet with the cost of one answer: the total, the token figures and a bar for each
 * tool that cost something. The usage comes from `useCostStore`, which the cost button fills
 * before it opens the sheet. `MessageCostSheet` hands that usage to `costRows` together with the
 * models and the translations, and draws a `ToolRow` for each result. The parts below it keep no
 * state of their own, so a change of the stored usage redraws the whole sheet.
 */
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
import Zap from "lucide-react-native/icons/zap";
import { View } from "react-native";

import type { TurnUsage } from "@/api/records";
import { SheetGrabber } from "@/design/dialogs/sheet-grabber";
import { SheetScrollView } from "@/design/lists/sheet-scroll-view";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useLocalized, useText, type Translate } from "@/i18n";
import { formatPercent, formatShortNumber } from "@/i18n/numbers";
import { ModelIcon } from "@/models/model-icon";
import { useModels } from "@/models/catalogue";

import { costRows, totalQueries, type CostRow, type ToolLabel } from "./cost-rows";
import { QueryCount, useCostStore } from "./message-cost-button";

/**
 * A new tool label doesn't compile until it has an icon here. "response" is left out on purpose:
 * `RowIcon` draws no tool icon for it.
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

/**
 * Digits of equal width, so figures line up. `as const` keeps the literal type that the text style
 * asks for.
 */
const TABULAR = { fontVariant: ["tabular-nums" as const] };

/**
 * Stays on the sheet even when the total is 0, unlike the token line and the rows.
 */
function TotalLine({ queries }: { queries: number }) {
  const t = useText();
  const short = useLocalized(formatShortNumber);
  return (
    <View className="flex-row items-center justify-between">
      <Text variant="footnote" tone="muted">
        {t("chat.cost.queries")}
      </Text>
      <View className="flex-row items-center gap-1">
        <Icon icon={Zap} filled className="size-[15px] text-foreground" />
        <Text variant="body" weight="semibold" tone="default" style={TABULAR}>
          {short(queries)}
        </Text>
      </View>
    </View>
  );
}

/**
 * Gives up to three figures in a fixed order and leaves out those that would say nothing. Missing
 * counts are taken as 0.
 */
function tokenFigures({ input = 0, output = 0, cached = 0 }: NonNullable<TurnUsage["totals"]>, t: Translate) {
  const figures: { label: string; value: string }[] = [];
  if (input > 0) figures.push({ label: t("chat.cost.in"), value: formatShortNumber(input) });
  if (output > 0) figures.push({ label: t("chat.cost.out"), value: formatShortNumber(output) });
  // Depends on the input because it is the cached part of it, and a division by 0 must not happen.
  // With 2000 tokens in and 500 of them cached the value is 25 percent. It appears even if nothing
  // was cached, as 0 percent.
  if (input > 0) figures.push({ label: t("chat.cost.cached"), value: formatPercent((100 * cached) / input) });
  return figures;
}

/**
 * The default covers usage without totals, which then yields no figures.
 */
function TokenLine({ totals = {} }: { totals: TurnUsage["totals"] }) {
  const t = useText();
  const figures = tokenFigures(totals, t);
  // Returning nothing also removes the border and the padding, which would otherwise stand there
  // empty.
  if (figures.length === 0) return null;
  return (
    <View className="flex-row justify-between border-t border-border pt-3">
      {figures.map(({ label, value }) => (
        <View key={label} accessible>
          <Text variant="footnote" tone="muted">
            {label}
          </Text>
          <Text variant="footnote" weight="medium" tone="default" style={TABULAR}>
            {value}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * The icon of a model goes before that of the tool, matching the label, which prefers model names
 * too.
 */
function RowIcon({ modelIcon, toolLabel }: Pick<CostRow, "modelIcon" | "toolLabel">) {
  if (modelIcon) return <ModelIcon model={{ icon: modelIcon }} size={14} />;
  // Tools without a known label have no icon to look up. The check for "response" also narrows the
  // type, without which the lookup below wouldn't compile.
  if (!toolLabel || toolLabel === "response") return null;
  return <Icon icon={COST_TOOL_ICONS[toolLabel]} className="size-3.5 text-muted-foreground" />;
}

/** One tool over a bar as wide as its share of the cost. */
function ToolRow({ label, modelIcon, toolLabel, calls, queries, share }: CostRow) {
  // The bar comes first and is positioned absolutely, so the text lies over it and takes no space
  // from it. Its width is at least 1 percent: a share of 0.2 would hardly be visible. `accessible`
  // makes a screen reader take the row as one element. The number of calls appears from 2 upwards.
  return (
    <View accessible className="h-9 flex-row items-center justify-between gap-3 px-2.5">
      <View
        className="absolute inset-y-0 left-0 rounded-lg bg-foreground/10"
        style={{ width: `${Math.max(share, 1)}%` }}
      />
      <View className="shrink flex-row items-center gap-2">
        <RowIcon modelIcon={modelIcon} toolLabel={toolLabel} />
        <Text variant="footnote" weight="medium" tone="default" numberOfLines={1} className="shrink">
          {label}
        </Text>
        {calls > 1 && (
          <Text variant="footnote" tone="muted">
            ×{calls}
          </Text>
        )}
      </View>
      <QueryCount queries={queries} />
    </View>
  );
}

export function MessageCostSheet() {
  const t = useText();
  // Undefined until a cost button has been pressed. The sheet then shows a total of 0 and no rows.
  const usage = useCostStore((state) => state.usage);
  const models = useModels();
  // Already filtered and sorted, so the rows are drawn in the order they come. Their keys are the
  // tool names, which are unique as keys of the usage object.
  const rows = costRows(usage, models, t);
  return (
    <View className="flex-1 bg-card">
      <SheetGrabber />
      <SheetScrollView label={t("app.titles.messageCost")} contentContainerClassName="gap-3 px-4 pt-5 pb-safe-offset-4">
        <TotalLine queries={totalQueries(usage)} />
        <TokenLine totals={usage?.totals} />
        {rows.length > 0 && (
          <View className="gap-0.5 border-t border-border pt-3">
            {rows.map((row) => (
              <ToolRow {...row} key={row.key} />
            ))}
          </View>
        )}
      </SheetScrollView>
    </View>
  );
}
