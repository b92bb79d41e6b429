/*
 * Guards and answers plan writes that carry a revision. One function compares the base a request
 * was made for with the current revision, and the other turns the revisions and the request's
 * facts into the reply; neither changes a plan itself.
 */
import type { Member } from '../world/member';
import { refusal } from './answer';

interface RevisionStep {
  baseRevision: number;
  newRevision: number;
}

export interface ReceiptFacts extends RevisionStep {
  requestId: string;
  /** Such as "plan.recipe_patch.apply.v1". */
  kind: string;
  stream: 'personal_plan' | 'family_plan' | 'family_member_projection';
  /** The member's id, or the family's. */
  ownerId: string;
}

/**
 * Equality is required, so a base ahead of the current revision is refused just like one behind
 * it.
 */
export function refuseStaleBase(sent: number, current: number) {
  if (sent !== current) throw refusal(409, 'stale_base_revision', 'План изменился. Обнови экран.');
}

/** What the answer of every versioned plan write begins with. */
export function receiptReply({ world }: Member, facts: ReceiptFacts) {
  const revisions = { base_revision: facts.baseRevision, new_revision: facts.newRevision };
  // Both family streams count as scope 'family'; for them the spread of false below adds no keys.
  const isPersonal = facts.stream === 'personal_plan';
  return {
    ok: true,
    ...revisions,
    mutation_receipt: {
      schema_version: 'mutation_receipt.v1',
      receipt_id: world.newId('rcp_'),
      request_id: facts.requestId,
      mutation_kind: facts.kind,
      owner_scope: isPersonal ? 'personal' : 'family',
      owner_id: facts.ownerId,
      revision_kind: facts.stream,
      ...revisions,
      ...(isPersonal && {
        base_revisions: { personal_revision: facts.baseRevision },
        new_revisions: { personal_revision: facts.newRevision },
      }),
      status: 'applied',
    },
  };
}
