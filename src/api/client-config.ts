import { sendRequest } from "@/platform/send-request";

import { getVexorBaseUrl } from "./addresses";
import type { CreateClientConfig } from "./generated/client.gen";
import { getIdToken } from "./tokens";

export const createClientConfig: CreateClientConfig = (config) => ({
  ...config,
  auth: () => getIdToken(),
  baseUrl: getVexorBaseUrl(),
  fetch: sendRequest,
  // A page in the place of an answer, as some networks send it, has to fail.
  parseAs: "json",
});
