import { API_BASE, apiFetch } from '../api/apiAccess';
import { type JsonRecord, readRecord } from '../read';
import type { AuthHeaders } from '../session/authSession';
import { getAuthHeaders } from '../session/authSessionService';

export interface NutritionRequest {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** In the order given. A list repeats its name; what is undefined is not sent. */
  query?: Record<string, string | number | string[] | undefined>;
  body?: object;
  /** Those of whoever is signed in, unless given. */
  headers?: AuthHeaders;
}

/** Only sends: each nutrition client has its own way of reading the answer. */
export async function nutritionRequest(
  path: string,
  { method = 'GET', query, body, headers }: NutritionRequest,
): Promise<Response> {
  const address = `${API_BASE}${path}${query ? `?${queryText(query)}` : ''}`;
  return apiFetch(address, {
    method,
    headers: {
      ...(body && { 'Content-Type': 'application/json' }),
      ...(headers ?? (await getAuthHeaders())),
    },
    body: body && JSON.stringify(body),
  });
}

/** The answer's record. A refusal becomes an error that quotes it whole; a body that is not JSON fails too. */
export async function recordOrQuotedError(label: string, response: Response): Promise<JsonRecord> {
  if (response.ok) return readRecord(await response.json());
  const { status } = response;
  throw Object.assign(new Error(`${label} ${status}: ${await response.text()}`), { status });
}

function queryText(query: NonNullable<NutritionRequest['query']>): string {
  const pairs = Object.entries(query).flatMap(([name, values = []]) =>
    [values].flat().map((value) => [name, String(value)]),
  );
  return new URLSearchParams(pairs).toString();
}
