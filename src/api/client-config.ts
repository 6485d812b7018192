import { getVexorBaseUrl } from "./addresses";
import type { CreateClientConfig } from "./generated/client.gen";
import { sendWithin } from "./send-as-user";

export const createClientConfig: CreateClientConfig = (config) => ({
  ...config,
  baseUrl: getVexorBaseUrl(),
  fetch: sendWithin(),
  // A page in the place of a response, as some networks send it, has to fail.
  parseAs: "json",
});
