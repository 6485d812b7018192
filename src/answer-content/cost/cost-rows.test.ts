import type { TextModel } from "@/api/models";
import type { TurnUsage } from "@/api/records";
import { t } from "@/i18n";

import { costRows, hasCost } from "./cost-rows";

const models = [{ id: "gpt", label: "GPT", icon: "gpt.png" }] as TextModel[];
const usage = (tools: TurnUsage["tools"], queries = 4): TurnUsage => ({ totals: { queries }, tools });

test("the dearest tool comes first, and equal ones keep their order", () => {
  const rows = costRows(
    usage({
      craft_tool: { queries: 1 },
      llm_process: { queries: 2, calls: 9 },
      rag_tool: { queries: 1, calls: 3 },
      x: {},
    }),
    models,
    t,
  );
  expect(rows.map(({ key, calls, share }) => [key, calls, share])).toEqual([
    ["llm_process", 1, 50],
    ["craft_tool", 1, 25],
    ["rag_tool", 3, 25],
  ]);
});

test.each<[string, string, string[], string, string | undefined]>([
  ["by the model that answered", "llm_process", ["gpt"], "GPT", "gpt.png"],
  ["by its name when its models only repeat it", "web_search_tool", ["Web-Search_v2"], "Web search", undefined],
  ["by the id of an unknown model", "web_fetch_tool", ["fetcher"], "fetcher", undefined],
  [
    "by its name when a picture's model is unknown",
    "image_generation_tool",
    ["someone/secret"],
    "Image generation",
    undefined,
  ],
  ["by its own name when it is unknown", "deep_thought_tool", [], "Deep thought", undefined],
])("a tool is named %s", (_name, tool, ids, label, modelIcon) => {
  const [row] = costRows(usage({ [tool]: { queries: 1, models: ids } }), models, t);
  expect(row).toMatchObject({ label, modelIcon });
});

test("models are named also where the tool's name has no Latin letters", () => {
  const [row] = costRows(usage({ llm_process: { queries: 1, models: ["gpt"] } }), models, () => "応答");
  expect(row?.label).toBe("GPT");
});

test.each([
  [undefined, false],
  [usage({ rag_tool: { queries: 0 } }, 0), false],
  [usage({ rag_tool: { queries: 3 } }, 0), true],
])("%j has a cost: %s", (report, expected) => expect(hasCost(report)).toBe(expected));
