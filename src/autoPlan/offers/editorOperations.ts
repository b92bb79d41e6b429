/** Which of the outbox's operations are the editor's, and what they mean for its day. */
import { targetOf } from '@/lib/autoPlan/patchContract';
import { normalizeMealSlot } from '@/lib/autoPlan/routeValues';
import { effectsOf, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { firstYmd } from '@/lib/plan/planDay';
import { firstText, readText } from '@/lib/read';
import type { EditorState } from '../state/editorState';

/**
 * These two kinds are matched with a personal scope below and the third with a family scope. A
 * kind under the other scope belongs to neither group and is ignored.
 */
const REBALANCE = 'plan.remaining_meal.rebalance.apply.v1';
const REBUILD = 'plan.inventory_today.rebuild.apply.v1';
const FAMILY_REBUILD = 'plan.family.inventory_today.rebuild.apply.v1';

export function isAutoPlanPersonalMutation({ kind, scope }: MutationOperation): boolean {
  return scope.plan_scope === 'personal' && (kind === REBALANCE || kind === REBUILD);
}

export function isAutoPlanFamilyInventoryMutation({ kind, scope }: MutationOperation): boolean {
  return scope.plan_scope === 'family' && kind === FAMILY_REBUILD;
}

export function isAutoPlanMutation(operation: MutationOperation): boolean {
  return isAutoPlanPersonalMutation(operation) || isAutoPlanFamilyInventoryMutation(operation);
}

/**
 * Everything except a rebalance counts as a rebuild, even a foreign kind, so ask this only of an
 * operation that isAutoPlanMutation has let through.
 */
export const isRebuild = ({ kind }: MutationOperation) => kind !== REBALANCE;

const planMealPatchEffects = (operation: MutationOperation) =>
  effectsOf(operation).filter((effect) => effect.effect === 'plan_meal_patch');

/** An unknown day counts as the same. */
const isSameDay = (one: string, other: string) => !one || !other || one === other;

/** The operation's patches for that day, each with the slot of its meal. */
export function patchesOfDay(operation: MutationOperation, ymd: string) {
  // The day is looked for in the effect, then in the patch's target, then in the operation's
  // scope. An effect with no day in any of them passes for whichever day is shown.
  return planMealPatchEffects(operation)
    .filter((effect) =>
      isSameDay(firstYmd(effect.ymd, targetOf(effect.patch_contract).ymd, operation.scope.ymd), ymd),
    )
    .map(
      ({ meal_slot, patch_contract: patch }) =>
        [normalizeMealSlot(firstText(meal_slot, targetOf(patch).meal_slot)), patch] as const,
    );
}

/**
 * Kind and mode are settled first: a family rebuild needs family mode, while a personal change may
 * concern the screen in either mode.
 */
export function concernsScreen(
  operation: MutationOperation,
  { ymd, familyMode, previewId }: EditorState,
): boolean {
  const isFamily = isAutoPlanFamilyInventoryMutation(operation);
  if (isFamily ? !familyMode : !isAutoPlanPersonalMutation(operation)) return false;
  // Once there are patches, they alone decide. If all are for another day the answer is false,
  // whatever preview or scope the operation names.
  if (planMealPatchEffects(operation).length > 0) return patchesOfDay(operation, ymd).length > 0;
  // The check for an empty preview id matters: without it, a screen with no preview would match an
  // operation whose item_id reads as empty.
  return isFamily
    ? previewId !== '' && previewId === readText(operation.scope.item_id)
    : isSameDay(firstYmd(operation.scope.ymd), ymd);
}
