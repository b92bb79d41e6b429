import { isRecord, readList, readRecord, readText, type JsonRecord } from '../../read';
import { ensure } from '../errors';
import { readFamilyReceipt } from '../familyReceipt';
import {
  getSafeMutationPolicy,
  isFamilyPlanMutationKind,
  isPersonalPlanMutationKind,
  type MutationPolicy,
} from '../mutationKinds';
import {
  isAccepted,
  MUTATION_OUTBOX_SCHEMA_VERSION,
  MUTATION_STATUSES,
  type MutationOperation,
} from '../operation';
import { isCount, readCount, readNumber, readPositive } from '../readNumber';
import { areFilled, isTextOf, type Candidate } from './comparisons';
import { assertEffectAllowed, assertEffectsAllowed } from './effectRules';
import { assertFamilyPlanMutationPayload } from './familyContract';
import { assertJsonSafe } from './jsonSafety';
import { assertPlanMutationPayload } from './personalContract';

function assertIdentifiers(policy: MutationPolicy, input: JsonRecord) {
  const { user_id, account_id } = readRecord(input.actor);
  ensure(areFilled(user_id), 'user_id_required');
  ensure(isTextOf(user_id, 1, 180) && isTextOf(account_id, 0, 180), 'actor_id_too_long');
  ensure(isTextOf(input.semantic_key, 1, 240), 'semantic_key_invalid');
  ensure(
    isTextOf(input.request_id, 0, 128) && isTextOf(input.idempotency_key, 0, 256),
    'idempotency_identifier_too_long',
  );
  if (policy.requires_request_id) {
    ensure(areFilled(input.request_id), `request_id_required:${policy.kind}`);
    ensure(isTextOf(input.request_id, 8), `request_id_too_short:${policy.kind}`);
  }
  if (policy.requires_idempotency_key) {
    ensure(areFilled(input.idempotency_key), `idempotency_key_required:${policy.kind}`);
  }
}

function assertScope({ kind, required_scope_fields }: MutationPolicy, scope: JsonRecord) {
  for (const field of required_scope_fields) {
    const value = scope[field];
    const isPresent = typeof value === 'number' ? Number.isFinite(value) : areFilled(value);
    ensure(isPresent, `scope_required:${kind}:${field}`);
  }
}

/**
 * Makes sure that what screens will draw and what the handler will send describe the same change, and that it
 * is fit to be stored. Throws the machine code of the first broken rule.
 */
export function validateEnqueueMutationInput(value: unknown): MutationPolicy {
  const input = readRecord(value);
  const policy = getSafeMutationPolicy(input.kind);
  ensure(policy, 'kind_not_allowlisted');
  assertIdentifiers(policy, input);

  const candidate: Candidate = {
    kind: policy.kind,
    userId: readText(readRecord(input.actor).user_id),
    requestId: readText(input.request_id),
    scope: readRecord(input.scope),
    payload: readRecord(input.payload),
    effects: [input.optimistic_effect, ...readList(input.optimistic_effects)]
      .filter((effect) => effect != null)
      .map(readRecord),
  };
  assertScope(policy, candidate.scope);
  ensure(['', candidate.userId].includes(readText(candidate.payload.user_id)), 'payload_user_mismatch');
  if (isFamilyPlanMutationKind(policy.kind)) assertFamilyPlanMutationPayload(candidate);
  if (isPersonalPlanMutationKind(policy.kind)) assertPlanMutationPayload(candidate);

  assertJsonSafe(input.payload, 'payload');
  assertEffectAllowed(policy, input.optimistic_effect);
  assertEffectsAllowed(policy, input.optimistic_effects);
  return policy;
}

function hasOperationFields(value: unknown): value is MutationOperation {
  return (
    isRecord(value) &&
    value.schema_version === MUTATION_OUTBOX_SCHEMA_VERSION &&
    areFilled(value.op_id) &&
    isCount(readRecord(value.actor).generation) &&
    (isRecord(value.payload) || Array.isArray(value.payload)) &&
    MUTATION_STATUSES.some((status) => status === value.status) &&
    [value.created_at_ms, value.updated_at_ms, value.expires_at_ms].every(
      (time) => readNumber(time) !== null,
    ) &&
    isCount(value.attempt_count) &&
    isCount(value.reconciliation_attempt_count ?? 0)
  );
}

function hasSoundAcceptance(operation: MutationOperation): boolean {
  if (!isAccepted(operation)) return operation.accepted_delta == null;
  const receipt = readFamilyReceipt(operation, operation.accepted_receipt);
  return (
    isFamilyPlanMutationKind(operation.kind) &&
    receipt?.new_revision === readCount(operation.accepted_revision) &&
    readPositive(operation.accepted_at_ms) !== null
  );
}

/** Whether the value may stay in an outbox. */
export function validatePersistedMutationOperation(value: unknown): value is MutationOperation {
  try {
    validateEnqueueMutationInput(value);
    return hasOperationFields(value) && hasSoundAcceptance(value);
  } catch {
    return false;
  }
}
