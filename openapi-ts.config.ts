import { $, defineConfig, type PluginInstance } from "@hey-api/openapi-ts";

/** They only read, so screens take them through the cache like a GET. */
const READING_POSTS = new Set([
  "postV1UserHistory",
  "postV1UserHistorySearch",
  "postV1UserFoldersListFolderTree",
  "postV1UserVaultList",
  "postV2ProjectsHistoryId",
]);

/** A function of answer-checks.ts. */
const own = ({ plugin }: { plugin: Pick<PluginInstance, "symbol"> }, name: string) =>
  $(plugin.symbol(name, { external: "../answer-checks" }));

export default defineConfig({
  input: "./src/api/description.yaml",
  output: { path: "./src/api/generated", entryFile: false },
  parser: {
    // The answer's stream has a reader of its own in chats.ts; a generated one would send a failed prompt again.
    filters: { operations: { exclude: ["POST /v2/thread/unified"] }, orphans: true },
    hooks: {
      operations: {
        isQuery: ({ id }) => READING_POSTS.has(id) || undefined,
        isMutation: ({ id }) => (READING_POSTS.has(id) ? false : undefined),
      },
    },
    pagination: { keywords: ["page", "offset"] },
  },
  plugins: [
    { name: "@hey-api/client-fetch", runtimeConfigPath: "./src/api/client-config" },
    "@tanstack/react-query",
    {
      name: "valibot",
      requests: false,
      "~resolvers": {
        // A newer service may know more values.
        enum: ({ $, symbols: { v } }) => $(v).attr("string").call(),
        array: (list) => own(list, "listOf").call(list.pipes.toNode(list.nodes.base(list) ?? [], list.plugin)),
        object: (record) => {
          const { additionalProperties, properties } = record.schema;
          if (additionalProperties && !properties) {
            const item = record.walk(additionalProperties, record);
            return own(record, "recordOf").call(record.pipes.toNode(item.pipes, record.plugin));
          }
          return record.nodes.base({
            ...record,
            applyModifiers: (property, { optional = false } = {}) => {
              const required = record.applyModifiers(property);
              const node = record.pipes.toNode(required.pipes, record.plugin);
              return optional ? { pipes: [own(record, "optional").call(node)] } : required;
            },
          });
        },
        validator: {
          response: (answer) => own(answer, "readAnswer").call(answer.symbols.schema, "data").return() as never,
        },
      },
    },
    { name: "@hey-api/sdk", transformer: { response: "valibot" }, validator: { response: "valibot" } },
  ],
});
