import { getVexorBaseUrl, useBackend } from "./server-url";
import { BrokenResponseError, serviceErrorFrom } from "./errors";
import { client } from "./generated/client.gen";

useBackend.subscribe(() => void client.setConfig({ baseUrl: getVexorBaseUrl() }));

// The generated client skips the validation of empty bodies, so validate them here.
client.interceptors.response.use(async (response, _request, { responseTransformer }) => {
  const isEmpty = response.status === 204 || response.headers.get("Content-Length") === "0";
  if (response.ok && isEmpty) await responseTransformer?.({});
  return response;
});

client.interceptors.error.use((failure, response) => {
  // When the connection breaks, React Native's `fetch` returns the part that has arrived, which is no valid JSON.
  const isTruncated = failure instanceof SyntaxError && response?.headers.get("Content-Type")?.includes("json");
  if (isTruncated) return new BrokenResponseError(failure);
  return failure instanceof Error ? failure : serviceErrorFrom(failure, response?.status);
});
