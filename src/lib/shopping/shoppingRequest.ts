import {
  errorCodeFromPayload,
  isMachineCode,
  labelledMessage,
  readPayload,
  requestedWait,
} from '../api/answer';
import { JSON_CONTENT, type MemberRequest, memberRequest } from '../api/memberRequest';
import type { JsonRecord } from '../read';

function readRefusal(response: Response, payload: JsonRecord) {
  const { status } = response;
  const sentCode = errorCodeFromPayload(payload);
  const machineCode = isMachineCode(sentCode) ? sentCode : '';
  return {
    machineCode,
    fields: { status, code: machineCode || `HTTP_${status}`, ...requestedWait(response, payload) },
  };
}

/** A refusal's message begins with the label. */
export async function shoppingListRequest(
  label: string,
  path: string,
  request: MemberRequest,
): Promise<JsonRecord> {
  const response = await memberRequest(path, request);
  const payload = await readPayload(response);
  if (response.ok) return payload;

  const { machineCode, fields } = readRefusal(response, payload);
  const error = new Error(labelledMessage(label, response.status, machineCode));
  throw Object.assign(error, fields, { detail: payload.detail ?? null, payload });
}

/** A refusal's message is its bare code, as in the family's inventory: one screen words both. */
export async function foodInventoryRequest(path: string, request: MemberRequest): Promise<JsonRecord> {
  const response = await memberRequest(path, {
    ...request,
    moreHeaders: JSON_CONTENT,
  });
  const payload = await readPayload(response);
  if (response.ok) return payload;

  const { fields } = readRefusal(response, payload);
  throw Object.assign(new Error(fields.code), fields, { detail: payload.detail ?? payload });
}
