import { setFamilyNutritionShoppingListItemPurchased } from '../../family/familyShoppingClient';
import { invalidateFamilyWeekPlan } from '../../family/familyWeekInvalidation';
import { applyRecipePatchToPlan, applyRemainingMealRebalanceToPlan } from '../../planMeals/patchApplyClient';
import { whenPlansAreStored } from '../../planStore/planStorage';
import { setNutritionShoppingListItemPurchased } from '../../shopping/shoppingListClient';
import { keepAcknowledgedPurchase } from '../../shoppingListStore/keepAcknowledgedPurchases';
import { keepFamilyChange } from '../../shoppingListStore/keepFamilyChange';
import { type MutationOutboxEvent, subscribeMutationOutbox } from '../events';
import { registerMutationHandler } from '../handlerRegistry';
import { beforeConfirmedChangeLeaves } from '../keepers';
import {
  isFamilyPlanMutationKind,
  isPersonalPlanMutationKind,
  listSafeMutationKinds,
  type MutationKind,
} from '../mutationKinds';
import { isAccepted, type MutationOperation } from '../operation';
import { readNumber } from '../readNumber';
import { errorCode, errorStatus } from '../thrownError';
import {
  familyBaseFoodReplacementBatchHandler,
  familyInventoryTodayRebuildBatchHandler,
  familyShoppingItemRemovalBatchHandler,
} from './familyPlanHandlers';
import { ack, type Handler, type Send } from './handler';
import { inventoryTodayRebuildBatchHandler, personalPlanApplyHandler } from './personalPlanHandlers';

/** A mark has no receipt: any answer but a refusal means that it is stored. */
const acknowledging =
  (send: Send): Handler =>
  async (operation, sender) =>
    ack(await send(operation.payload, sender));

const HANDLERS: Record<MutationKind, Handler> = {
  'shopping.personal.item.set-purchased.v1': acknowledging(setNutritionShoppingListItemPurchased),
  'shopping.family.item.set-purchased.v1': acknowledging(setFamilyNutritionShoppingListItemPurchased),
  'plan.family.base_food.replace.v1': familyBaseFoodReplacementBatchHandler,
  'plan.family.shopping_item.remove.v1': familyShoppingItemRemovalBatchHandler,
  'plan.family.inventory_today.rebuild.apply.v1': familyInventoryTodayRebuildBatchHandler,
  'plan.recipe_patch.apply.v1': personalPlanApplyHandler(applyRecipePatchToPlan),
  'plan.remaining_meal.rebalance.apply.v1': personalPlanApplyHandler(applyRemainingMealRebalanceToPlan),
  'plan.inventory_today.rebuild.apply.v1': inventoryTodayRebuildBatchHandler,
};

/** An error that names its HTTP status only in its message gets that status, and a code, as fields. */
function preserveHttpErrorMetadata(error: unknown): object {
  if (typeof error !== 'object' || error === null) return new Error('mutation_handler_failed');
  const status = errorStatus(error);
  if (status === null || ('status' in error && readNumber(error.status) !== null)) return error;
  return Object.assign(error, { status, code: errorCode(error) || `HTTP_${status}` });
}

function register(kind: MutationKind) {
  return registerMutationHandler(kind, (operation, { signal }) =>
    HANDLERS[kind](operation, { userId: operation.actor.user_id, signal }).catch((error: unknown) =>
      Promise.reject(preserveHttpErrorMetadata(error)),
    ),
  );
}

/** Its handler has put the change into the held plan. */
const keepPlanChange = ({ kind }: MutationOperation) =>
  isPersonalPlanMutationKind(kind) && whenPlansAreStored();

const KEEPERS = [keepAcknowledgedPurchase, keepFamilyChange, keepPlanChange];

/** The plan tab and the editor hold the family's week, and may be closed when a change of it goes through. */
function outdateFamilyWeek({ type, operation }: MutationOutboxEvent) {
  if (!operation || !isFamilyPlanMutationKind(operation.kind)) return;
  if (type === 'ack' || (type === 'changed' && isAccepted(operation))) void invalidateFamilyWeekPlan();
}

const unregisters: (() => void)[] = [];

/** Registers once. Any function it has returned removes the whole set, so tear down before registering anew. */
export function registerDefaultMutationOutboxHandlers(): () => void {
  if (unregisters.length === 0) {
    unregisters.push(
      ...listSafeMutationKinds().map(register),
      ...KEEPERS.map(beforeConfirmedChangeLeaves),
      subscribeMutationOutbox(outdateFamilyWeek),
    );
  }
  return () => unregisters.splice(0).forEach((unregister) => unregister());
}
