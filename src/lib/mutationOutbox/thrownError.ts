import { isMachineCode } from '../api/readAnswer';
import { firstText, readRecord, readText } from '../read';
import { readNumber } from './readNumber';

// A 4xx ends an operation for good, so it counts only after the word HTTP: "… port 443: …" is a lost connection.
const STATUS_IN_TEXT = /(?:HTTP[_ ]?([45]\d\d)|\s(5\d\d))(?=[:\s]|$)/i;
const CODE_IN_JSON = /"code"\s*:\s*"([\w.:-]{1,160})"/;
const CODE_AT_END = /:\s*([A-Za-z][\w.:-]{1,159})\s*$/;

export function errorStatus(error: unknown): number | null {
  const { status, status_code, response, message } = readRecord(error);
  const [, afterHttp, bare] = STATUS_IN_TEXT.exec(readText(message)) ?? [];
  return (
    readNumber(status) ??
    readNumber(status_code) ??
    readNumber(readRecord(response).status) ??
    readNumber(afterHttp ?? bare)
  );
}

/** The machine code that the error carries or quotes in its message; empty when there is none. */
export function errorCode(error: unknown): string {
  const { code, detail, payload, message } = readRecord(error);
  const body = readRecord(payload);
  const carried = firstText(code, readRecord(detail).code, body.code, readRecord(body.detail).code);
  if (isMachineCode(carried)) return carried;
  const text = readText(message);
  return (CODE_IN_JSON.exec(text) ?? CODE_AT_END.exec(text))?.[1] ?? '';
}

export function errorName(error: unknown): string {
  // An abort's DOMException, like any error of another realm, need not descend from our Error.
  const isError = error instanceof Error || /Error|DOMException/.test(Object.prototype.toString.call(error));
  return isError ? readText(readRecord(error).name).slice(0, 80) || 'Error' : 'mutation_error';
}

export function retryAfterMs(error: unknown): number | null {
  const waitMs = readNumber(readRecord(error).retry_after_ms);
  return waitMs !== null && waitMs >= 0 ? waitMs : null;
}
