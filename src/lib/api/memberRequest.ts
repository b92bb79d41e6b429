import type { AuthHeaders } from '../session/authSession';
import { getAuthHeaders, getAuthHeadersForUser } from '../session/authSessionService';
import { API_BASE, apiFetch } from './apiAccess';

export interface Sender {
  /**
   * Fails unsent unless this member is the one signed in. For queued changes: somebody else may sign in between
   * the outbox's last check and the reading of the token.
   */
  userId?: string;
}

export interface MemberRequest extends Sender {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** In the order given. A list repeats its name; what is undefined is not sent. */
  query?: Record<string, string | number | string[] | undefined>;
  body?: object;
  /** Those of whoever is signed in, unless given. */
  headers?: AuthHeaders;
  moreHeaders?: Record<string, string>;
  signal?: AbortSignal;
}

export const JSON_CONTENT = { 'Content-Type': 'application/json' };

/** Only sends: each client has its own way of reading the answer. */
export async function memberRequest(path: string, request: MemberRequest): Promise<Response> {
  const { method = 'GET', query, body, userId, moreHeaders, signal } = request;
  const headers =
    request.headers ?? (await (userId === undefined ? getAuthHeaders() : getAuthHeadersForUser(userId)));
  return apiFetch(`${API_BASE}${path}${query ? `?${queryText(query)}` : ''}`, {
    method,
    headers: { ...(body && JSON_CONTENT), ...headers, ...moreHeaders },
    body: body && JSON.stringify(body),
    signal,
  });
}

function queryText(query: NonNullable<MemberRequest['query']>): string {
  const pairs = Object.entries(query).flatMap(([name, values = []]) =>
    [values].flat().map((value) => [name, String(value)]),
  );
  return new URLSearchParams(pairs).toString();
}
