import { getVexorBaseUrl } from "./server-url";
import type { CreateClientConfig } from "./generated/client.gen";
import { createFetch } from "./send-as-user";

export const createClientConfig: CreateClientConfig = (config) => ({
  ...config,
  baseUrl: getVexorBaseUrl(),
  fetch: createFetch(),
  // Makes a web page fail to parse. Some networks send one in place of the response.
  parseAs: "json",
});
