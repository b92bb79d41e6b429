import { SECOND_MS } from '../clock';
import { type JsonRecord, readRecord, readText, readWholeNumber } from '../read';
import { type Answer, withoutPage } from './readAnswer';

/** The service was reached, and refused. Where a client has a code or detail of its own: `{ ...answer, code }`. */
export class ApiError extends Error {
  readonly status: number;
  readonly code: string;
  readonly detail: unknown;
  readonly payload: JsonRecord;
  /** How long the service asks us to stay away. */
  readonly retry_after_ms: number | undefined;

  constructor(answer: Answer, message = answer.reason || answer.code || `HTTP ${answer.status}`) {
    super(message);
    this.status = answer.status;
    this.code = answer.code;
    this.detail = answer.detail;
    this.payload = answer.payload;
    this.retry_after_ms = requestedWaitMs(answer);
  }
}

/** A Retry-After date is left alone: it means nothing against a device clock that may be wrong. */
function requestedWaitMs({ headers, payload }: Answer): number | undefined {
  const waitMs =
    readWholeNumber(readRecord(payload.detail).retry_after_ms ?? payload.retry_after_ms) ??
    (readWholeNumber(headers.get('Retry-After')) ?? 0) * SECOND_MS;
  // A wait of 0 would have the outbox ask again and again without a pause.
  return waitMs || undefined;
}

export const labelledMessage = (label: string, status: number, code: string) =>
  `${label} ${status}${code && `: ${code}`}`;

/** A refusal worded "label 409: code", where a detail that is a sentence counts as the code. */
export const labelled = (label: string) => (answer: Answer) => {
  const code = answer.code || (typeof answer.detail === 'string' ? readText(answer.detail) : '');
  return new ApiError({ ...answer, code }, labelledMessage(label, answer.status, code));
};

/** A refusal worded "label 409: " and the whole body. */
export const quoted =
  (label: string) =>
  ({ status, text }: Answer) =>
    `${label} ${status}: ${withoutPage(text)}`;
