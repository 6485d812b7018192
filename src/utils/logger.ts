import { crashReports } from "@/platform/kits/crash-reports";
import { deviceLog } from "@/platform/device/device-log";

/** LEVEL/AREA/EVENT, with the level of the function that logs it: "WARN/CHAT/HEADER_ACTION_FAILED". */
type LogTag<Level extends string> = `${Level}/${Uppercase<string>}/${Uppercase<string>}`;
type LogContext = Readonly<Record<string, unknown>>;

const MAX_CAUSES = 4;

/** Every line goes to the device's log and into the next crash report. Logging never throws. */
export const logger = {
  /** Also sends a report of its own, named by the tag. */
  error(failure: unknown, tag: LogTag<"ERROR">, context?: LogContext): void {
    guarded(() => {
      const description = describe(failure);
      const line = `${tag} ${description}${context ? ` ${JSON.stringify(context)}` : ""}`;
      deviceLog.error(line);
      if (failure instanceof Error && failure.stack) deviceLog.error(failure.stack);
      crashReports.log(line);
      crashReports.recordError(failure instanceof Error ? failure : new Error(description), tag);
    });
  },

  warn(context: LogContext, tag: LogTag<"WARN">): void {
    guarded(() => {
      const line = `${tag} ${JSON.stringify(context)}`;
      console.warn(line);
      crashReports.log(line);
    });
  },

  info(context: LogContext, tag: LogTag<"INFO">): void {
    guarded(() => logger.breadcrumb(`${tag} ${JSON.stringify(context)}`));
  },

  breadcrumb(text: string): void {
    guarded(() => {
      console.info(text);
      crashReports.log(text);
    });
  },
};

/** A named value that is sent with every crash report until it is set again. */
export function setCrashKey(key: string, value: string | number | boolean): void {
  guarded(() => crashReports.setAttribute(key, String(value)));
}

/** Sends the signed-in user's id with every crash report; call it without one after a sign-out. */
export function setLoggerUser(id?: string): void {
  guarded(() => crashReports.setUser(id ?? ""));
}

function describe(failure: unknown, depth = 0): string {
  if (depth > MAX_CAUSES) return "…";
  if (failure instanceof Error) {
    const cause = failure.cause === undefined ? "" : ` <- ${describe(failure.cause, depth + 1)}`;
    return `${failure.name}: ${failure.message}${cause}`;
  }
  if (typeof failure !== "object" || failure === null) return String(failure);
  try {
    return JSON.stringify(failure);
  } catch {
    return Object.prototype.toString.call(failure);
  }
}

/** Swallows errors of the logging itself, which would break the code that logs. */
function guarded(write: () => void | Promise<void>): void {
  try {
    write()?.catch(() => {});
  } catch {}
}
