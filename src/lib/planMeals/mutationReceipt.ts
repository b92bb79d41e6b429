import type { PlanMealPatch } from './planMealPatch';

export const MUTATION_RECEIPT_SCHEMA_VERSION = 'mutation_receipt.v1';

type AppliedWrite = {
  /** Of a batch: the batch's. */
  request_id: string;
  mutation_kind: string;
  /** The member's user id, or the family id. */
  owner_id: string;
  base_revision: number;
  /** Always greater than `base_revision`. */
  new_revision: number;
  status: 'applied';
};

type PersonalMutationReceipt = AppliedWrite & {
  schema_version: typeof MUTATION_RECEIPT_SCHEMA_VERSION;
  receipt_id: string;
  owner_scope: 'personal';
  revision_kind: 'personal_plan';
  base_revisions: { personal_revision: number };
  new_revisions: { personal_revision: number };
  idempotent_replay?: boolean;
};

/** Also the form in which a queued family operation keeps the receipt it was accepted with. */
export type FamilyMutationReceipt = AppliedWrite & {
  owner_scope: 'family';
  revision_kind: 'family_plan' | 'family_member_projection';
  idempotent_replay: boolean;
};

/** The service's word that a plan write was applied. */
export type MutationReceipt = PersonalMutationReceipt | FamilyMutationReceipt;

export type PersonalPlanWriteReply = {
  ok: true;
  base_revision: number;
  new_revision: number;
  mutation_receipt: PersonalMutationReceipt;
  delta: { patch: PlanMealPatch } | { patches: PlanMealPatch[] };
};
