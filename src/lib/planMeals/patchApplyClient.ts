import { labelled } from '../api/apiError';
import type { Sender } from '../api/memberRequest';
import { requestJson } from '../api/requestJson';
import type { JsonRecord } from '../read';

const applyAt =
  (path: string, label: string) =>
  (body: JsonRecord, sender?: Sender): Promise<JsonRecord> =>
    requestJson(path, { body, ...sender, refusal: labelled(label) });

export const applyRecipePatchToPlan = applyAt('/plan/recipe-patch/apply', 'recipe patch apply');

export const applyRemainingMealRebalanceToPlan = applyAt(
  '/plan/remaining-meal/rebalance/apply',
  'remaining meal rebalance apply',
);

export const applyFamilyRemainingMealRebalanceToPlan = applyAt(
  '/family/nutrition/remaining-meal/rebalance/apply',
  'family remaining meal rebalance apply',
);

export const applyInventoryTodayRebuildToPlan = applyAt(
  '/plan/inventory-today/rebuild/apply',
  'inventory today rebuild apply',
);

export const applyInventoryTodayRebuildBatchToPlan = applyAt(
  '/plan/inventory-today/rebuild/apply/batch',
  'inventory today rebuild batch apply',
);

export const applyFamilyInventoryTodayRebuildToPlan = applyAt(
  '/family/nutrition/inventory-today/rebuild/apply',
  'family inventory today rebuild apply',
);

export const applyFamilyInventoryTodayRebuildBatchToPlan = applyAt(
  '/family/nutrition/inventory-today/rebuild/apply/batch',
  'family inventory today rebuild batch apply',
);

export const applyMealItemGramsEditToPlan = applyAt(
  '/plan/meal-item/grams/apply',
  'meal item grams edit apply',
);

export const applyMealItemRemoveToPlan = applyAt('/plan/meal-item/remove/apply', 'meal item remove apply');
