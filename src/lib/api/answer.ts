import { SECOND_MS } from '../clock';
import { isRecord, type JsonRecord, parseJson, readRecord, readText, readWholeNumber } from '../read';

/** An empty body is an empty record; anything but a JSON record is kept as text under `_raw`. */
export async function readPayload(response: Response): Promise<JsonRecord> {
  const text = await response.text();
  const payload = text ? parseJson(text) : {};
  return isRecord(payload) ? payload : { _raw: text };
}

export function errorCodeFromPayload({ detail, code }: JsonRecord): string {
  return readText([readRecord(detail).code, detail, code].find((value) => typeof value === 'string'));
}

/** Tells a code from the sentence that a refusal may carry in its place. */
export const isMachineCode = (text: string) => /^[\w.:-]{1,160}$/.test(text);

export function labelledMessage(label: string, status: number, code: string): string {
  return `${label} ${status}${code && `: ${code}`}`;
}

/** The answer's record. A refusal becomes an error whose message begins with the label; its code may be empty. */
export async function recordOrLabelledError(label: string, response: Response): Promise<JsonRecord> {
  const payload = await readPayload(response);
  if (!response.ok) throw buildApiError(label, response, payload);
  return payload;
}

function buildApiError(label: string, response: Response, payload: JsonRecord): Error {
  const { status } = response;
  const code = errorCodeFromPayload(payload);
  const fields = { status, code, payload, ...requestedWait(response, payload) };
  return Object.assign(new Error(labelledMessage(label, status, code)), fields);
}

/**
 * How long a refusal asks us to stay away, as the field that the outbox looks for on an error. A Retry-After
 * date is left alone: it means nothing against a device clock that may be wrong.
 */
export function requestedWait({ headers }: Response, payload: unknown): { retry_after_ms?: number } {
  const { detail, retry_after_ms } = readRecord(payload);
  const waitMs =
    readWholeNumber(readRecord(detail).retry_after_ms ?? retry_after_ms) ??
    (readWholeNumber(headers.get('Retry-After')) ?? 0) * SECOND_MS;
  // A wait of 0 would have the outbox ask again and again without a pause.
  return waitMs > 0 ? { retry_after_ms: waitMs } : {};
}

/** The answer's record. A refusal becomes an error that quotes it whole; a body that is not JSON fails too. */
export async function recordOrQuotedError(label: string, response: Response): Promise<JsonRecord> {
  if (response.ok) return readRecord(await response.json());
  const { status } = response;
  throw Object.assign(new Error(`${label} ${status}: ${await response.text()}`), { status });
}
