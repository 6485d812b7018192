import { sendRequest } from "@/platform/send-request";
import { ZEPHAL_VERSION } from "@/platform/settings";

import { getVexorBaseUrl, useBackend } from "./addresses";
import { getAppCheckHeaders, getIdToken } from "./client-config";
import { serviceErrorFrom } from "./errors";
import type { RequestOptions } from "./generated/client";
import { client } from "./generated/client.gen";
import { withTimeLimit } from "./time-limit";

export { client, getAppCheckHeaders, getIdToken };

type ApiOptions = Pick<RequestOptions, "fetch" | "signal" | "throwOnError"> & {
  /** In milliseconds, for what the service needs longer for. */
  meta?: { timeLimit?: number };
};

useBackend.subscribe(() => void client.setConfig({ baseUrl: getVexorBaseUrl() }));

for (const method of ["get", "post", "delete"] as const) {
  const send = client[method] as (options: ApiOptions) => Promise<unknown>;
  const sendInTime = (options: ApiOptions) => {
    const sendNow = (signal: AbortSignal, onBegun: () => void) => {
      const fetch: typeof sendRequest = async (...request) => {
        const response = await sendRequest(...request);
        if (response.ok) onBegun();
        return response;
      };
      return send({ ...options, fetch, signal });
    };
    return withTimeLimit(sendNow, options.signal, options.meta?.timeLimit).catch((error: unknown) => {
      if (options.throwOnError) throw error;
      return { error };
    });
  };
  client[method] = sendInTime as (typeof client)[typeof method];
}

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

// An empty answer would pass as one without a mistake, also where something is read of it.
client.interceptors.response.use(async (response, _request, { responseTransformer }) => {
  const isEmpty = response.status === 204 || response.headers.get("Content-Length") === "0";
  if (response.ok && isEmpty) await responseTransformer?.({});
  return response;
});

client.interceptors.error.use((failure, response) => {
  // When a connection breaks, a phone hands on what it has of the answer.
  const isCut = failure instanceof SyntaxError && response?.headers.get("Content-Type")?.includes("json");
  if (isCut) return new Error("The connection broke in the answer.", { cause: failure });
  return failure instanceof Error ? failure : serviceErrorFrom(failure, response?.status);
});
