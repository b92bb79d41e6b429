import { API_BASE, apiFetch } from './apiAccess';

interface PostOptions {
  headers?: { Authorization?: string };
  signal?: AbortSignal;
}

/** Sends the body to a path of the service. What the status means is left to the caller. */
export function postJson(path: string, body: unknown, { headers, signal }: PostOptions = {}) {
  return apiFetch(API_BASE + path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
    signal,
  });
}

/** For an answer of which only the status matters. Left unread, its body would keep the request open for good. */
export function statusOnly(response: Response) {
  response.text().catch(() => {});
  return { ok: response.ok, status: response.status };
}
