const model = (id: string, name: string, description: string, more: object) => ({ id, name, description, ...more });

export const modelCatalogue = (origin: string) => ({
  textLLMs: [
    model("gpt-6-luna", "GPT-6 Luna", "Fastest for quick answers", {
      default: true,
      tokenBurn: 1,
      importance: 100,
      queryCost: 1,
      filters: ["speed", "writing"],
    }),
    model("claude-opus-5.5", "Claude Opus 5.5", "Most capable for ambitious work", {
      paid: true,
      new: true,
      tokenBurn: 3,
      importance: 95,
      queryCost: 4,
      filters: ["reasoning", "coding", "writing"],
    }),
    model("claude-sonnet-5.5", "Claude Sonnet 5.5", "Most efficient for everyday tasks", {
      paid: true,
      tokenBurn: 2,
      importance: 90,
      queryCost: 2,
      filters: ["coding", "writing"],
    }),
    model("claude-haiku-5.5", "Claude Haiku 5.5", "Light and quick", {
      paid: true,
      tokenBurn: 1,
      importance: 80,
      queryCost: 1,
      filters: ["speed"],
    }),
  ],
  origin,
});
