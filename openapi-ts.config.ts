import { defineConfig } from "@hey-api/openapi-ts";

/** They only read, so screens take them through the cache like a GET. */
const READING_POSTS = new Set([
  "postV1UserHistory",
  "postV1UserHistorySearch",
  "postV1UserFoldersListFolderTree",
  "postV1UserVaultList",
  "postV2ProjectsHistoryId",
]);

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
  plugins: [{ name: "@hey-api/client-fetch", runtimeConfigPath: "./src/api/client-config" }, "@tanstack/react-query"],
});
