/** Undoes a refused change. It leaves the outbox only once the service's plan is here; until then it is the reminder. */
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { cancelMutationOperation, getMutationOutboxOperations } from '@/lib/mutationOutbox/runtime';
import { personalDayDraftSnapshot } from '../draft/dayDrafts';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';
import { isAutoPlanFamilyInventoryMutation, patchesOfDay } from './editorOperations';
import type { Overlays } from './overlays';
import { BOTH_OFFERS_HIDDEN, BOTH_OFFERS_OPEN, putMealsBack } from './patchedMeals';
import { reloadLogAndPlan, reloadPlan } from './quietReloads';

export type News = [title: string, message: string];

const STILL_OPEN: News = [
  'Изменение ждёт сверки',
  'Я вернул предыдущий вариант на экране, но не удаляю операцию без ответа сервера. Сверка повторится при следующем открытии.',
];

const titleOf = ({ status }: MutationOperation) =>
  status === 'conflict' ? 'План уже изменился' : 'Изменение не применилось';

export function createRestorer(editor: EditorCore, overlays: Overlays) {
  const restoringOperations = new Map<string, Promise<News>>();

  /** A second call for the same operation joins the first: its event can arrive while a focus restores it. */
  return function restore(operation: MutationOperation): Promise<News> {
    const { op_id } = operation;
    const restoring =
      restoringOperations.get(op_id) ?? undo(operation).finally(() => restoringOperations.delete(op_id));
    restoringOperations.set(op_id, restoring);
    return restoring;
  };

  function undo(operation: MutationOperation): Promise<News> {
    const previous = overlays.take(operation)?.previousBySlot ?? new Map();
    putMealsBack(editor, previous);
    editor.set(BOTH_OFFERS_HIDDEN);
    return isAutoPlanFamilyInventoryMutation(operation)
      ? restoreFamilyInventoryOperation(editor, operation)
      : restorePersonalOperation(editor, operation, [...previous.keys()]);
  }
}

async function restorePersonalOperation(
  editor: EditorCore,
  operation: MutationOperation,
  overlaid: string[],
): Promise<News> {
  const loaded = await reloadLogAndPlan(editor);
  if (!loaded) return STILL_OPEN;

  const { ymd } = editor.get();
  const slots = [...overlaid, ...patchesOfDay(operation, ymd).map(([slot]) => slot)];
  editor.showSlotDrafts(
    [...personalDayDraftSnapshot(loaded.apiPlan, ymd)].filter(
      ([slot]) => slots.includes(slot) && !editor.isEdited(slot),
    ),
  );
  // Told in either case: with the editor in front, the plan tab has kept silent.
  if (!(await remove(operation))) editor.set(BOTH_OFFERS_HIDDEN);
  return [titleOf(operation), 'Я загрузил последний подтверждённый вариант. Попробуй действие ещё раз.'];
}

async function restoreFamilyInventoryOperation(
  editor: EditorCore,
  operation: MutationOperation,
): Promise<News> {
  await invalidateFamilyWeekPlan();
  if (!(await reloadPlan(editor)) || !(await remove(operation))) return STILL_OPEN;
  editor.set(BOTH_OFFERS_OPEN);
  return [titleOf(operation), 'Я вернул актуальный семейный рацион. Пересборку можно запустить ещё раз.'];
}

/** Whether it has left the outbox. The plan tab underneath clears it up too, and may have been quicker. */
async function remove({ op_id, actor }: MutationOperation): Promise<boolean> {
  await cancelMutationOperation(op_id).catch(carryOn);
  const left = await getMutationOutboxOperations(actor.user_id).catch(carryOn);
  return left?.every((operation) => operation.op_id !== op_id) ?? false;
}
