import { firstString, type JsonRecord, parseJson, readRecord } from '../read';

/** A whole answer of the service, whatever its status. */
export interface Answer {
  ok: boolean;
  status: number;
  headers: Headers;
  text: string;
  /** Undefined for an empty body, and for a refusal that is not JSON. */
  json: unknown;
  /** The JSON if it is a record, else an empty one. A refusal that is not JSON has its text under `_raw`. */
  payload: JsonRecord;
  /** The body's `detail` as it came: a record, a code, a sentence or a list. Without one, the body itself. */
  detail: unknown;
  /** The machine code that the body names, else empty. */
  code: string;
  /** The body's own words, else empty: the detail's message, a detail that is text, or its message. */
  reason: string;
}

const STATUSES_WITHOUT_BODY = [204, 304];

/** Tells a code from the sentence that a refusal may carry in its place. */
export const isMachineCode = (text: string) => /^[\w.:-]{1,160}$/.test(text);

/**
 * Reads the body to its end. Half an answer fails as a lost connection does: on Android a body that breaks off
 * resolves with the fragment, and a hotel's Wi-Fi answers everything with 200 and a page of its own.
 */
export async function readAnswer(response: Response): Promise<Answer> {
  const { ok, status, headers } = response;
  const text = await response.text();
  const json = parseJson(text);
  if (json === undefined && shouldBeJson(response, text)) {
    throw new TypeError('Network request failed: the answer is incomplete');
  }

  const payload = json === undefined && text ? { _raw: text } : readRecord(json);
  const inner = readRecord(payload.detail);
  const detailText = firstString(payload.detail);
  const code = firstString(inner.code, isMachineCode(detailText) && detailText, payload.code);
  return {
    ok,
    status,
    headers,
    text,
    json,
    payload,
    detail: payload.detail ?? json ?? (text ? payload : null),
    code: isMachineCode(code) ? code : '',
    reason: firstString(inner.message, detailText, payload.message),
  };
}

/** Whether a gateway has answered with a page of its own. */
export const isWebPage = (text: string) => /^\s*</.test(text);

/** A gateway's page is no message for anybody. */
export const withoutPage = (text: string) => (isWebPage(text) ? '' : text);

/** A gateway refuses in plain text or HTML, but only the service may report a success. */
function shouldBeJson({ ok, status, headers }: Response, text: string): boolean {
  if (STATUSES_WITHOUT_BODY.includes(status) || headers.get('Content-Length') === '0') return false;
  return /json/i.test(headers.get('Content-Type') ?? '') || (ok && text.trim() !== '');
}
