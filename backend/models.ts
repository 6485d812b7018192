/**
 * Holds the fixed table of text models and uses it in two ways: as the catalogue that the client
 * reads, and to look up what a query to one model costs. The order of the table carries meaning,
 * since the catalogue derives the importance from the place: the first model gets 100, the second
 * 95 and the eleventh 50. Inserting or moving an entry therefore changes the importance of others.
 * The fields reach the client as they stand, except for the icon, which becomes a full address.
 */
type Entry = {
  id: string;
  name: string;
  description: string;
  /**
   * The picture's name without folder or ending, which must be among the model icons in icons.ts.
   * Models may share one.
   */
  icon: string;
  /**
   * Only passed on to the client. The cost lookup reads queryCost instead.
   */
  tokenBurn: 1 | 2 | 3;
  queryCost: number;
  filters: ("reasoning" | "coding" | "writing" | "speed")[];
  /**
   * Set on a single entry of the table.
   */
  default?: boolean;
  paid?: boolean;
  new?: boolean;
  /**
   * An archived model stays in the catalogue, carrying this flag, and keeps its cost.
   */
  archived?: boolean;
};

/** The most important first. */
const MODELS: readonly Entry[] = [
  {
    id: "gpt-6-luna",
    name: "GPT-6 Luna",
    description: "Fastest for quick answers",
    icon: "luna",
    tokenBurn: 1,
    queryCost: 1,
    filters: ["speed", "writing"],
    default: true,
  },
  {
    id: "claude-opus-5.5",
    name: "Claude Opus 5.5",
    description: "Most capable for ambitious work",
    icon: "opus",
    tokenBurn: 3,
    queryCost: 4,
    filters: ["reasoning", "coding", "writing"],
    paid: true,
    new: true,
  },
  {
    id: "claude-sonnet-5.5",
    name: "Claude Sonnet 5.5",
    description: "Most efficient for everyday tasks",
    icon: "sonnet",
    tokenBurn: 2,
    queryCost: 2,
    filters: ["coding", "writing"],
    paid: true,
    new: true,
  },
  {
    id: "gemini-4-pro",
    name: "Gemini 4 Pro",
    description: "Reads long documents and images well",
    icon: "gemini",
    tokenBurn: 2,
    queryCost: 2,
    filters: ["reasoning", "coding"],
    paid: true,
  },
  {
    id: "claude-haiku-5.5",
    name: "Claude Haiku 5.5",
    description: "Short, quick and to the point",
    icon: "haiku",
    tokenBurn: 1,
    queryCost: 1,
    filters: ["speed"],
    paid: true,
  },
  {
    id: "deepseek-v5",
    name: "DeepSeek V5",
    description: "Works through maths and code step by step",
    icon: "deepseek",
    tokenBurn: 1,
    queryCost: 1,
    filters: ["reasoning", "coding"],
  },
  {
    id: "gemini-4-flash",
    name: "Gemini 4 Flash",
    description: "Answers before you look up",
    icon: "gemini",
    tokenBurn: 1,
    queryCost: 1,
    filters: ["speed"],
  },
  {
    id: "mistral-large-4",
    name: "Mistral Large 4",
    description: "At home in many languages",
    icon: "mistral",
    tokenBurn: 2,
    queryCost: 2,
    filters: ["writing"],
    paid: true,
  },
  {
    id: "qwen-4-max",
    name: "Qwen 4 Max",
    description: "A strong all-rounder",
    icon: "qwen",
    tokenBurn: 2,
    queryCost: 2,
    filters: ["reasoning", "coding"],
  },
  {
    id: "claude-opus-5",
    name: "Claude Opus 5",
    description: "The generation before",
    icon: "opus",
    tokenBurn: 3,
    queryCost: 4,
    filters: ["reasoning", "writing"],
    paid: true,
    archived: true,
  },
  {
    id: "gpt-5.5",
    name: "GPT-5.5",
    description: "The generation before",
    icon: "luna",
    tokenBurn: 2,
    queryCost: 2,
    filters: ["writing"],
    archived: true,
  },
];

/**
 * An id that the table lacks costs 1, as much as the cheapest models, instead of failing.
 */
export const queryCostOf = (modelId: string) => MODELS.find(({ id }) => id === modelId)?.queryCost ?? 1;

/** The file that the client reads its text models from. */
export const modelCatalogue = (origin: string) => ({
  textLLMs: MODELS.map((model, place) => ({
    ...model,
    icon: `${origin}/content/icons/models/${model.icon}.png`,
    importance: 100 - place * 5,
  })),
});
