import { DAY_MS, MINUTE_MS, SECOND_MS } from '../clock';
import type { OptimisticEffect } from './optimisticEffect';

/** Fenced by the personal plan's revision, so an outbox holds only one of them at a time. */
export const PERSONAL_PLAN_MUTATION_KINDS = [
  'plan.recipe_patch.apply.v1',
  'plan.remaining_meal.rebalance.apply.v1',
  'plan.inventory_today.rebuild.apply.v1',
] as const;

/** Fenced by a revision stream of the family; they pass through "receipt_accepted". */
export const FAMILY_PLAN_MUTATION_KINDS = [
  'plan.family.base_food.replace.v1',
  'plan.family.shopping_item.remove.v1',
  'plan.family.inventory_today.rebuild.apply.v1',
] as const;

export type PersonalPlanMutationKind = (typeof PERSONAL_PLAN_MUTATION_KINDS)[number];
export type FamilyPlanMutationKind = (typeof FAMILY_PLAN_MUTATION_KINDS)[number];
export type MutationKind =
  | 'shopping.personal.item.set-purchased.v1'
  | 'shopping.family.item.set-purchased.v1'
  | FamilyPlanMutationKind
  | PersonalPlanMutationKind;

export type MutationPolicy = Readonly<{
  kind: MutationKind;
  /** The longest life of an operation; its maker may ask for a shorter one. */
  default_ttl_ms: number;
  /** Binds only kinds that do not coalesce: a purchase mark is tried until it expires. */
  max_attempts: number;
  /** The wait after the first, second, … attempt; the last entry holds for all later ones. */
  retry_delays_ms: readonly number[];
  /** "replace_pending": the operation states a desired state, so a newer one can take its place. */
  coalesce: 'replace_pending' | 'none';
  requires_request_id: boolean;
  requires_idempotency_key: boolean;
  required_scope_fields: readonly string[];
  allowed_effects: readonly OptimisticEffect['effect'][];
}>;

const EVERY_KIND = {
  retry_delays_ms: [SECOND_MS, 5 * SECOND_MS, 30 * SECOND_MS, 2 * MINUTE_MS, 10 * MINUTE_MS, 30 * MINUTE_MS],
  requires_request_id: true,
  requires_idempotency_key: false,
};
const PURCHASE = {
  ...EVERY_KIND,
  default_ttl_ms: 7 * DAY_MS,
  max_attempts: 6,
  coalesce: 'replace_pending',
  allowed_effects: ['shopping_purchase_state', 'pending_marker'],
} as const;
const PLAN = { ...EVERY_KIND, default_ttl_ms: DAY_MS, max_attempts: 8, coalesce: 'none' } as const;
const PLAN_SCOPE = ['plan_scope', 'week_key', 'week_index', 'base_revision'];
const FAMILY_PLAN = { ...PLAN, required_scope_fields: ['family_id', ...PLAN_SCOPE, 'item_id'] };
const PERSONAL_PATCH = {
  ...PLAN,
  required_scope_fields: [...PLAN_SCOPE, 'patch_id', 'expected_before_fingerprint'],
  allowed_effects: ['plan_meal_patch', 'pending_marker'],
} as const;

const POLICIES: readonly MutationPolicy[] = [
  {
    ...PURCHASE,
    kind: 'shopping.personal.item.set-purchased.v1',
    required_scope_fields: ['week_key', 'week_index', 'item_id'],
  },
  {
    ...PURCHASE,
    kind: 'shopping.family.item.set-purchased.v1',
    required_scope_fields: ['family_id', 'week_key', 'week_index', 'item_id'],
  },
  {
    ...FAMILY_PLAN,
    kind: 'plan.family.base_food.replace.v1',
    allowed_effects: ['family_base_food_replacement', 'pending_marker'],
  },
  {
    ...FAMILY_PLAN,
    kind: 'plan.family.shopping_item.remove.v1',
    allowed_effects: ['family_shopping_item_removal', 'pending_marker'],
  },
  {
    ...FAMILY_PLAN,
    kind: 'plan.family.inventory_today.rebuild.apply.v1',
    allowed_effects: ['pending_marker', 'plan_meal_patch'],
  },
  { ...PERSONAL_PATCH, kind: 'plan.recipe_patch.apply.v1' },
  { ...PERSONAL_PATCH, kind: 'plan.remaining_meal.rebalance.apply.v1' },
  { ...PERSONAL_PATCH, kind: 'plan.inventory_today.rebuild.apply.v1', required_scope_fields: PLAN_SCOPE },
];

export function getSafeMutationPolicy(kind: MutationKind): MutationPolicy;
export function getSafeMutationPolicy(kind: unknown): MutationPolicy | undefined;
export function getSafeMutationPolicy(kind: unknown) {
  return POLICIES.find((policy) => policy.kind === kind);
}

export function listSafeMutationKinds(): MutationKind[] {
  return POLICIES.map((policy) => policy.kind);
}

export function isSafeMutationKind(value: unknown): value is MutationKind {
  return getSafeMutationPolicy(value) !== undefined;
}

export function isPersonalPlanMutationKind(value: unknown): value is PersonalPlanMutationKind {
  return PERSONAL_PLAN_MUTATION_KINDS.some((kind) => kind === value);
}

export function isFamilyPlanMutationKind(value: unknown): value is FamilyPlanMutationKind {
  return FAMILY_PLAN_MUTATION_KINDS.some((kind) => kind === value);
}

/** Whether a newer operation of the kind can take the place of an older one. */
export function coalesces(kind: MutationKind): boolean {
  return getSafeMutationPolicy(kind).coalesce === 'replace_pending';
}
