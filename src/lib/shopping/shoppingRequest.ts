import { ApiError, labelledMessage } from '../api/apiError';
import { JSON_CONTENT } from '../api/memberRequest';
import type { Answer } from '../api/readAnswer';
import { requestJson, type TimedRequest } from '../api/requestJson';
import type { JsonRecord } from '../read';

const codeOf = ({ code, status }: Answer) => code || `HTTP_${status}`;

const refusalOf = (answer: Answer, message: string) =>
  new ApiError({ ...answer, code: codeOf(answer) }, message);

/** A refusal's message begins with the label. */
export function shoppingListRequest(label: string, path: string, request: TimedRequest): Promise<JsonRecord> {
  return requestJson(path, {
    ...request,
    refusal: (answer) => refusalOf(answer, labelledMessage(label, answer.status, answer.code)),
  });
}

/** A refusal's message is its bare code, as in the family's inventory: one screen words both. */
export function foodInventoryRequest(path: string, request: TimedRequest): Promise<JsonRecord> {
  return requestJson(path, {
    ...request,
    moreHeaders: JSON_CONTENT,
    refusal: (answer) => refusalOf(answer, codeOf(answer)),
  });
}
