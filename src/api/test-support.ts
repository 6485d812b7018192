import { authService } from "./session/auth-service";

export type SentRequest = {
  method: string;
  /** Path and query below the service's address. */
  path: string;
  headers: Headers;
  body: unknown;
  signal: AbortSignal | null;
};

type Answer = (request: SentRequest) => Response | Promise<Response>;

export const success = (data: unknown) => Response.json({ data });
export const refusal = (status: number, type?: string, message?: string) =>
  Response.json({ data: { message, type } }, { status });

/**
 * Answers every request of a test in the place of the network, by method and path: `"GET /v1/user/status"`. The token
 * of the signed-in user counts how often it was renewed.
 */
export function serveRequests(answers: Record<string, Answer>) {
  const sent: SentRequest[] = [];
  let renewals = 0;
  jest.spyOn(authService, "currentUser").mockReturnValue({ uid: "user-1" } as never);
  jest.spyOn(authService, "getIdToken").mockImplementation(async (isForced) => {
    if (isForced) renewals += 1;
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
    const answer = answers[`${request.method} ${sentRequest.path.split("?")[0]}`];
    if (!answer) throw new TypeError(`Nothing answers ${request.method} ${sentRequest.path}`);
    return answer(sentRequest);
  });
  return { sent };
}
