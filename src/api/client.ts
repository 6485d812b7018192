import { ZEPHAL_VERSION } from "@/platform/settings";

import { getVexorBaseUrl, useBackend } from "./addresses";
import { getAppCheckHeaders, getIdToken } from "./client-config";
import { serviceErrorFrom } from "./errors";
import { client } from "./generated/client.gen";

export { client, getAppCheckHeaders, getIdToken };
export type { RequestResult as ApiResult } from "./generated/client";
export type { Options as ApiRequestOptions } from "./generated/sdk.gen";

useBackend.subscribe(() => void client.setConfig({ baseUrl: getVexorBaseUrl() }));

client.interceptors.request.use(async (request) => {
  const headers = { "x-zephal-version": ZEPHAL_VERSION, ...(await getAppCheckHeaders()) };
  for (const [name, value] of Object.entries(headers)) request.headers.set(name, value);
  return request;
});

// A token may expire on its way: once more with a new one.
client.interceptors.response.use(async (response, request, { fetch, serializedBody, signal }) => {
  if (response.status !== 401) return response;
  const headers = new Headers(request.headers);
  headers.set("Authorization", `Bearer ${await getIdToken(true)}`);
  return fetch!(request.url, { method: request.method, headers, body: serializedBody, signal });
});

client.interceptors.error.use((failure, response) =>
  failure instanceof Error ? failure : serviceErrorFrom(failure, response?.status),
);
