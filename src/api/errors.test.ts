/*
 * Pins down what users read for a failure and what is taken from a refusal's body. The first table
 * sends thrown values through `describeError` and compares whole texts, so a change of wording in
 * the English copy has to be repeated in the constants here. The second feeds bodies of various
 * shapes to `serviceErrorFrom`.
 */
import {
  ChatRefusedError,
  ChatStreamError,
  describeError,
  ServiceError,
  serviceErrorFrom,
  UserFacingError,
} from "./errors";

const caused = (message: string, cause: unknown) => new Error(message, { cause });

const OFFLINE = "Connection lost. Check your internet and try again.";
const TIMEOUT = "This is taking too long. Please try again.";
const BUSY = "Too many requests right now. Wait a moment and try again.";
const GENERIC = "Something went wrong. Please try again.";
const EXPIRED = "Your session has expired. Please sign in again.";
const NOT_FOUND = "This couldn't be found. It may have been deleted.";

// Many rows fix an order of precedence. `RATE_LIMITED` wins over status 500, while the lower-case
// `rate_limited` is no known type, so 429 decides. "Socket timeout" fits the patterns for both
// time-outs and lost connections, and the time-out is tried first. "Image upload failed." fits
// neither, so the search goes on to its cause, whose 401 means an expired session.
test.each([
  { name: "a text for the user", failure: new UserFacingError("Too large."), text: "Too large." },
  { name: "the type before the status", failure: new ServiceError("x", 500, "RATE_LIMITED"), text: BUSY },
  { name: "the status of an unknown type", failure: new ServiceError("x", 429, "rate_limited"), text: BUSY },
  { name: "a missing thing", failure: new ServiceError("x", 404), text: NOT_FOUND },
  { name: "never the server's own message", failure: new ServiceError("network timeout", 500), text: GENERIC },
  { name: "a refused turn", failure: new ChatRefusedError("x", "INVALID_TOKEN"), text: EXPIRED },
  { name: "a lost connection", failure: new TypeError("Network request failed"), text: OFFLINE },
  { name: "a phone without a connection", failure: new Error('Unable to resolve host "a.b"'), text: OFFLINE },
  { name: "a connection lost on a phone", failure: new Error("unexpected end of stream"), text: OFFLINE },
  { name: "a connection closed by the server", failure: new Error("stream was reset: CANCEL"), text: OFFLINE },
  { name: "a time-out before the network", failure: new Error("Socket timeout"), text: TIMEOUT },
  { name: "the cause", failure: caused("Image upload failed.", new ServiceError("x", 401)), text: EXPIRED },
  { name: "a broken stream", failure: new ChatStreamError(new Error("Connection reset"), 3, 0), text: OFFLINE },
  { name: "what is no error", failure: "network", text: GENERIC },
  { name: "nothing", failure: undefined, text: GENERIC },
])("describes $name", ({ failure, text }) => expect(describeError(failure)).toBe(text));

// Message and type are taken only if they are strings within `data`; otherwise the message is
// built from the status, or from "network" when there is none. Rows without a `type` expect it to
// be undefined.
test.each([
  { body: { data: { message: "Gone", type: "CHAT_NOT_FOUND" } }, status: 404, message: "Gone", type: "CHAT_NOT_FOUND" },
  { body: { data: { message: 5 } }, status: 500, message: "Zephal request failed (500)." },
  { body: "<html>Bad gateway</html>", status: 502, message: "Zephal request failed (502)." },
  { body: [], status: undefined, message: "Zephal request failed (network)." },
])("reads the refusal $body", ({ body, status, message, type }) =>
  expect(serviceErrorFrom(body, status)).toMatchObject({ message, status, type }),
);
