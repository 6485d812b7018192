import { t } from "@/i18n";

type ErrorCopyKey =
  | "offline"
  | "timeout"
  | "tooManyRequests"
  | "contentBlocked"
  | "tooLong"
  | "attachmentUnreadable"
  | "storageFull"
  | "notFound"
  | "generic"
  | "sessionExpired";

/** An error whose message is a text for the user. */
export class UserFacingError extends Error {}

/** The user is no longer signed in. */
export class SessionExpiredError extends UserFacingError {
  constructor() {
    super(t("errors.sessionExpired"));
  }
}

/** The response took too long. */
export class TimeoutError extends Error {
  constructor() {
    super("Zephal request timed out.");
  }
}

/** The connection was lost before the whole response had arrived. */
export class BrokenResponseError extends Error {
  constructor(cause: unknown) {
    super("The connection broke in the response.", { cause });
  }
}

/** The server refused a request. The message is for the log; users see the text that `describeError` returns. */
export class ServiceError extends Error {
  override name = "ServiceError";

  constructor(
    message: string,
    readonly status?: number,
    readonly type?: string,
  ) {
    super(message);
  }
}

/** The status of the server's response. Undefined if there was none. */
const statusOf = (failure: unknown): number | undefined =>
  failure instanceof ServiceError ? failure.status : undefined;

/** Whether the server refused the request with one of these. */
export const hasStatus = (failure: unknown, ...statuses: readonly number[]): boolean =>
  statuses.some((status) => status === statusOf(failure));

/** No valid response has come from the server itself, which may have done what it was asked. 502 and 504 are a gateway's. */
export const isResponseLost = (failure: unknown): boolean =>
  statusOf(failure) === undefined || hasStatus(failure, 502, 504);

/** The server sent an error within the stream of an answer. */
export class ChatRefusedError extends ServiceError {
  override name = "ChatRefusedError";

  constructor(message: string, type?: string) {
    super(message, undefined, type);
  }
}

/** The stream of an answer broke off. */
export class ChatStreamError extends Error {
  override name = "ChatStreamError";

  constructor(
    cause: unknown,
    /** How many frames had arrived. */
    readonly frames: number,
    /** The length of the text after the last complete frame. */
    readonly pending: number,
  ) {
    super(cause instanceof Error ? cause.message : t("app.zephalCouldNotAnswer"), { cause });
  }
}

const SERVER_ERROR_TYPES: Partial<Record<ErrorCopyKey, readonly string[]>> = {
  attachmentUnreadable: [
    "ATTACHMENT_EMBEDDINGS_FAILED",
    "ATTACHMENT_FILE_UNPARSABLE",
    "ATTACHMENT_PROCESSING_TIMEOUT",
    "DATA_ANALYSIS_SPREADSHEET_NOT_ACCESSIBLE",
    "IMAGE_FORMAT_NOT_ALLOWED",
    "UNSUPPORTED_FILE",
  ],
  contentBlocked: [
    "FAL_CONTENT_POLICY_VIOLATION",
    "IMAGE_PROMPT_INVALID",
    "INPUT_NOT_MODERATED",
    "LEONARDO_INPUT_NOT_MODERATED",
    "LEONARDO_INVALID_PROMPT",
    "LLM_CALL_REFUSAL",
    "NSFW_IMAGE_GENERATION_FAILED",
  ],
  notFound: [
    "CHATBOT_NOT_FOUND",
    "CHAT_NOT_FOUND",
    "IMAGE_NOT_FOUND",
    "NOT_FOUND",
    "SHARED_CHAT_NOT_FOUND",
    "SHARED_CRAFT_NOT_FOUND",
    "TEAM_NOT_FOUND",
    "THREAD_NOT_FOUND",
  ],
  offline: ["CHAT_STREAM_DISCONNECTION_ERROR"],
  sessionExpired: ["INVALID_TOKEN", "MISSING_BEARER_TOKEN", "MISSING_UID_TOKEN", "TOKEN_EXPIRED", "UNAUTHORIZED"],
  storageFull: ["STORAGE_LIMIT_EXCEEDED", "TOO_MANY_FILES", "UPLOAD_LIMIT_REACHED"],
  tooLong: ["INPUT_EXCEEDING_LIMITS", "SUMMARY_TOO_LARGE", "USER_QUERY_TOO_LARGE"],
  tooManyRequests: ["RATE_LIMITED", "RATE_LIMITED_SPECIAL", "RATE_LIMIT_EXCEEDED"],
};

const SERVER_ERROR_COPY_KEYS = new Map(
  Object.entries(SERVER_ERROR_TYPES).flatMap(([key, types]) => types.map((type) => [type, key as ErrorCopyKey])),
);

const HTTP_STATUS_COPY_KEYS = new Map<number, ErrorCopyKey>([
  [401, "sessionExpired"],
  [404, "notFound"],
  [408, "timeout"],
  [413, "tooLong"],
  [429, "tooManyRequests"],
]);

const TIMEOUT = /timed out|timeout/i;
const OFFLINE =
  /network|internet|offline|connection|hostname|resolve host|failed to connect|socket|unreachable|unexpected end of stream|stream was reset|broken pipe/i;

/** The text to show for any thrown value. Never throws itself. */
export function describeError(failure: unknown): string {
  return failure instanceof UserFacingError ? failure.message : t(`errors.${copyKeyOf(failure)}`);
}

function copyKeyOf(failure: unknown): ErrorCopyKey {
  if (failure instanceof ServiceError) {
    const { type = "", status = 0 } = failure;
    return SERVER_ERROR_COPY_KEYS.get(type) ?? HTTP_STATUS_COPY_KEYS.get(status) ?? "generic";
  }
  if (!(failure instanceof Error)) return "generic";
  if (TIMEOUT.test(failure.message)) return "timeout";
  if (OFFLINE.test(failure.message)) return "offline";
  return copyKeyOf(failure.cause);
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** The error for a response with a status outside 200 to 299. Its body may be anything. */
export function serviceErrorFrom(body: unknown, status?: number): ServiceError {
  const { message, type } = isRecord(body) && isRecord(body.data) ? body.data : {};
  return new ServiceError(
    typeof message === "string" ? message : `Zephal request failed (${status ?? "network"}).`,
    status,
    typeof type === "string" ? type : undefined,
  );
}
