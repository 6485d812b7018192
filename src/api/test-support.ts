import { authService } from "./auth/auth-service";

export type SentRequest = {
  method: string;
  /** Path and query after the server's base URL. */
  path: string;
  headers: Headers;
  body: unknown;
  signal: AbortSignal | null;
};

type Handler = (request: SentRequest) => Response | Promise<Response>;

export const success = (data: unknown) => Response.json({ data });
export const refusal = (status: number, type?: string, message?: string) =>
  Response.json({ data: { message, type } }, { status });

/**
 * Responds to a test's requests in place of the server. The keys are method and path: `"GET /v1/user/status"`. The
 * number in the signed-in user's token is how often it was renewed.
 */
export function serveRequests(handlers: Record<string, Handler>) {
  const sent: SentRequest[] = [];
  let renewals = 0;
  jest.spyOn(authService, "currentUser").mockReturnValue({ uid: "user-1" } as never);
  jest.spyOn(authService, "getIdToken").mockImplementation(async (refused) => {
    if (refused) renewals += 1;
    return `token-${renewals}`;
  });
  jest.spyOn(globalThis, "fetch").mockImplementation(async (input, init) => {
    const request = new Request(input, init);
    const { pathname, search } = new URL(request.url);
    const text = await request.text();
    const sentRequest = {
      method: request.method,
      path: pathname.replace("/vexor/api", "") + search,
      headers: request.headers,
      body: text ? (JSON.parse(text) as unknown) : undefined,
      signal: request.signal,
    };
    sent.push(sentRequest);
    const handler = handlers[`${request.method} ${sentRequest.path.split("?")[0]}`];
    if (!handler) throw new TypeError(`No response for ${request.method} ${sentRequest.path}`);
    return handler(sentRequest);
  });
  return { sent };
}
