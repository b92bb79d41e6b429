import { firstText, readRecord } from '../read';
import { getAuthHeaders, getAuthHeadersForUser } from '../session/authHeaders';
import type { AuthHeaders } from '../session/authSession';
import { API_BASE, apiFetch } from './apiAccess';

export interface Sender {
  /**
   * Whose request it is: it goes out with their token, or fails unsent with a `WrongMemberError`. Leave it out only
   * where a guest may ask too; even then a `user_id` in the query or body never travels with another's token.
   */
  userId?: string;
  signal?: AbortSignal;
}

export interface MemberRequest extends Sender {
  /** Unless given, POST with a body and GET without. */
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** In the order given. A list repeats its name; what is undefined is not sent. */
  query?: Record<string, string | number | boolean | string[] | undefined>;
  /** Sent as JSON; a `FormData` as a multipart form. */
  body?: object;
  /** In place of the session's: a token taken earlier, or `{}` for none. */
  headers?: AuthHeaders;
  moreHeaders?: Record<string, string>;
  /** A wrapper of `apiFetch`, such as `journeyFetch`. */
  through?: typeof apiFetch;
}

export const JSON_CONTENT = { 'Content-Type': 'application/json' };

/** Only sends. Clients use `requestJson`, unless the answer is not JSON. */
export async function memberRequest(path: string, request: MemberRequest): Promise<Response> {
  const { query, body, method = body ? 'POST' : 'GET', moreHeaders, signal, through = apiFetch } = request;
  const headers = request.headers ?? (await headersOfOwner(request));
  const isForm = body instanceof FormData;
  const search = queryText(query);
  return through(`${API_BASE}${path}${search && `?${search}`}`, {
    method,
    // A form's content type is left to the client, which knows the boundary.
    headers: { ...(body && !isForm && JSON_CONTENT), ...headers, ...moreHeaders },
    body: isForm ? body : body && JSON.stringify(body),
    signal,
  });
}

async function headersOfOwner({ userId, query, body }: MemberRequest): Promise<AuthHeaders> {
  if (userId !== undefined) return getAuthHeadersForUser(userId);
  const headers = await getAuthHeaders();
  const namedUserId = firstText(query?.user_id, readRecord(body).user_id);
  return headers.Authorization && namedUserId ? getAuthHeadersForUser(namedUserId) : headers;
}

function queryText(query: MemberRequest['query'] = {}): string {
  const pairs = Object.entries(query).flatMap(([name, values = []]) =>
    [values].flat().map((value) => [name, String(value)]),
  );
  return new URLSearchParams(pairs).toString();
}
