/*
 * Lays the prepared meal patches of personal plan changes over a plan; operations that have ended
 * and effects of another scope are left out.
 */
import { projectPlanWithServerPreparedPatches } from '../../planStore/planPatchProjection';
import type { PlanPayload } from '../../planStore/planPayload';
import { activeMutationOperations, effectsNamed, inOrderMade, type Operations } from './projectionIndex';

/** The very same plan when no meal patch is on its way. */
export function projectPersonalPlanWithOutbox<Plan extends PlanPayload | null | undefined>(
  plan: Plan,
  operations: Operations,
): Plan {
  // Sorted first, so that of two patches to one meal the later is applied last.
  const patches = activeMutationOperations(inOrderMade(operations))
    .flatMap((operation) => effectsNamed(operation, 'plan_meal_patch'))
    .filter((effect) => effect.plan_scope === 'personal')
    .map((effect) => effect.patch_contract);
  return projectPlanWithServerPreparedPatches(plan, patches);
}
