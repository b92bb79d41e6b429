import { readText } from '../../read';
import { normalizeAcceptedFamilyMutationDelta, type FamilyReplacement } from '../familyDelta';
import { isFamilyPlanMutationKind } from '../mutationKinds';
import { isAccepted, type MutationOperation } from '../operation';
import type { FamilyReplacementEffect } from '../optimisticEffect';
import { readCount } from '../readNumber';
import { effectsNamed } from './projectionIndex';

/** What normalising takes from the operation and its receipt, whatever the stored delta said. */
const STAMPED_FIELDS = [
  'contract',
  'mutation_kind',
  'request_id',
  'base_revision',
  'new_revision',
  'shopping_projection',
] as const;

/** What an accepted replacement changed; null unless its delta, receipt, payload and effect all tell the same. */
export function trustedFamilyReplacementAcceptedDelta(
  operation: MutationOperation,
): { effect: FamilyReplacementEffect; replacements: FamilyReplacement[] } | null {
  const stored = operation.accepted_delta;
  const effect = effectsNamed(operation, 'family_base_food_replacement').at(-1);
  if (!isAccepted(operation) || !stored || !effect) return null;
  const delta = normalizeAcceptedFamilyMutationDelta(operation, stored);
  if (delta?.kind !== 'family_base_food_replacement') return null;

  const agreesWithReceipt =
    STAMPED_FIELDS.every((field) => readText(stored[field]) === readText(delta[field])) &&
    readCount(operation.accepted_revision) === delta.new_revision;
  const agreesWithEffect =
    (['family_id', 'week_key', 'week_index'] as const).every(
      (field) => readText(effect[field]) === readText(delta[field]),
    ) &&
    [effect.target_item_key, effect.old_visible_food_id].every(readText) &&
    delta.replacements.every(({ new_food_id }) => new_food_id === readText(effect.new_food_id));
  return agreesWithReceipt && agreesWithEffect ? { effect, replacements: delta.replacements } : null;
}

export function hasTrustedFamilyReplacementAcceptedDelta(operation: MutationOperation): boolean {
  return trustedFamilyReplacementAcceptedDelta(operation) !== null;
}

/** Until it is known which rows a family change touched, no other row of that week is safe to edit. */
export function familyPlanMutationBlocksUnrelatedEdit(operation: MutationOperation): boolean {
  return isFamilyPlanMutationKind(operation.kind) && !hasTrustedFamilyReplacementAcceptedDelta(operation);
}
