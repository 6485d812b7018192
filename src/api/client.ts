import { getVexorBaseUrl, useBackend } from "./addresses";
import { serviceErrorFrom } from "./errors";
import { client } from "./generated/client.gen";

useBackend.subscribe(() => void client.setConfig({ baseUrl: getVexorBaseUrl() }));

// An empty response would pass as one without a mistake, also where something is read of it.
client.interceptors.response.use(async (response, _request, { responseTransformer }) => {
  const isEmpty = response.status === 204 || response.headers.get("Content-Length") === "0";
  if (response.ok && isEmpty) await responseTransformer?.({});
  return response;
});

client.interceptors.error.use((failure, response) => {
  // When a connection breaks, a phone hands on what it has of the response.
  const isCut = failure instanceof SyntaxError && response?.headers.get("Content-Type")?.includes("json");
  if (isCut) return new Error("The connection broke in the response.", { cause: failure });
  return failure instanceof Error ? failure : serviceErrorFrom(failure, response?.status);
});
