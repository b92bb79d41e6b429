/** What both offers have in common for a member alone. */
import { num } from '@/lib/autoPlan/figures';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import type { applyRemainingMealRebalanceToPlan } from '@/lib/planMeals/patchApplyClient';
import { noteConfirmedChange } from '@/lib/planStore/confirmedChanges';
import type { JsonRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { EditorCore } from '../state/editorCore';
import type { Overlays } from './overlays';
import { BOTH_OFFERS_HIDDEN, offeredMeals, revealMeals } from './patchedMeals';
import type { ActingMember, PersonalPlanPatchApplyRequest } from './patchRequests';

/** Null, after an alert of that title, when there is nobody to act for. */
export async function actingMember(
  editor: EditorCore,
  context: JsonRecord,
  title: string,
): Promise<ActingMember | null> {
  const userId = await editor.activeUserId().catch(() => '');
  const weightKg = num(context.weight_kg);
  if (userId && weightKg > 0) return { userId, weightKg };
  alerts.show(title, 'Не хватает пользователя или веса профиля.');
  return null;
}

/** Sends a change past the outbox. Remembered plans are dropped, or the next load would bring the old meal back. */
export async function sendAtOnce(
  send: typeof applyRemainingMealRebalanceToPlan,
  body: PersonalPlanPatchApplyRequest,
) {
  const answer = await send(body, { userId: body.user_id });
  noteConfirmedChange();
  return answer;
}

/** Only once the outbox has taken the change: a refusal of it leaves nothing to undo. */
export function showQueued(
  editor: EditorCore,
  overlays: Overlays,
  operation: MutationOperation,
  contracts: readonly unknown[],
) {
  const meals = offeredMeals(editor, contracts);
  overlays.add(operation, meals);
  editor.set(BOTH_OFFERS_HIDDEN);
  revealMeals(editor, meals);
}
