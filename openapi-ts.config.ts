import { $, defineConfig, type PluginInstance } from "@hey-api/openapi-ts";

/** These POSTs only read, so they are generated as queries, like a GET. */
const READING_POSTS = new Set([
  "postV1UserHistory",
  "postV1UserHistorySearch",
  "postV1UserFoldersListFolderTree",
  "postV1UserVaultList",
  "postV2ProjectsHistoryId",
]);

/** Refers to a function of response-checks.ts in the generated code. */
const check = ({ plugin }: { plugin: Pick<PluginInstance, "symbol"> }, name: string) =>
  $(plugin.symbol(name, { external: "../response-checks" }));

export default defineConfig({
  input: "./src/api/description.yaml",
  output: { path: "./src/api/generated", entryFile: false },
  parser: {
    // streamChat sends this request. A generated client would send a failed prompt again.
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
        // A newer server may send more values.
        enum: ({ $, symbols: { v } }) => $(v).attr("string").call(),
        array: (list) => check(list, "listOf").call(list.pipes.toNode(list.nodes.base(list) ?? [], list.plugin)),
        object: (record) => {
          const { additionalProperties, properties } = record.schema;
          if (additionalProperties && !properties) {
            const item = record.walk(additionalProperties, record);
            return check(record, "recordOf").call(record.pipes.toNode(item.pipes, record.plugin));
          }
          return record.nodes.base({
            ...record,
            applyModifiers: (property, { optional = false } = {}) => {
              const required = record.applyModifiers(property);
              const node = record.pipes.toNode(required.pipes, record.plugin);
              return optional ? { pipes: [check(record, "optional").call(node)] } : required;
            },
          });
        },
        validator: {
          response: (operation) =>
            check(operation, "readResponse").call(operation.symbols.schema, "data").return() as never,
        },
      },
    },
    { name: "@hey-api/sdk", transformer: { response: "valibot" }, validator: { response: "valibot" } },
  ],
});
