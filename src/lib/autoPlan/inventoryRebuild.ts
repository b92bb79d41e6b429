/** Readers of the service's offer to rebuild a day's meals from food that is already at home. */
import { INVENTORY_REBUILD_PATCH_KIND } from '../planMeals/planMealPatch';
import { firstText, isRecord, type JsonRecord, readList, readPath, readRecord, readText } from '../read';
import {
  blockersOf,
  CONTRACT_BLOCKED,
  CONTRACT_READY,
  patchExpectedFingerprint,
  patchIdOf,
} from './patchContract';

/** The `day_scope` of a preview for tomorrow, which opens once today's meals are all eaten. */
export const NEXT_DAY_SCOPE = 'next_day_after_close';
export const NEXT_DAY_ACTION = 'rebuild_next_day_from_inventory';

/** A blocker that only says the personal route cannot apply the patch. */
export const FAMILY_UNSUPPORTED = 'family_inventory_rebuild_apply_not_supported';

const DEFAULT_REASON_BY_STATUS = new Map([
  ['target_program_product_kept', 'target_program_product_replacement_forbidden'],
  ['no_purchased_candidate', 'no_safe_purchased_candidate'],
]);

/** A planned food that the rebuild leaves as it is. */
export interface InventoryRebuildWarning {
  meal_slot: string | null;
  meal_title: string | null;
  food_id: string | null;
  food_name: string | null;
  reason_code: string;
}

export function inventoryRebuildPreviewOf(dayShadow: unknown): JsonRecord | null {
  const day = readRecord(dayShadow);
  const previews = [
    day.inventory_rebuild_preview,
    day.next_day_inventory_rebuild_preview,
    day.today_inventory_rebuild_preview,
  ];
  return previews.find(isRecord) ?? null;
}

/** A contract whose only blocker is being a family's is ready: a family applies it at an address of its own. */
export function isInventoryTodayRebuildContractReady(contract: unknown): boolean {
  const { status, patch_kind } = readRecord(contract);
  const blockers = blockersOf(contract).map(readText).filter(Boolean);
  const statuses = [CONTRACT_READY, ...(blockers.length ? [CONTRACT_BLOCKED] : [])];
  return (
    blockers.every((blocker) => blocker === FAMILY_UNSUPPORTED) &&
    statuses.includes(readText(status)) &&
    readText(patch_kind) === INVENTORY_REBUILD_PATCH_KIND &&
    patchIdOf(contract) !== '' &&
    patchExpectedFingerprint(contract) !== ''
  );
}

export function contractMealTitles(contracts: readonly unknown[]): string[] {
  return contracts
    .map((contract) =>
      firstText(readPath(contract, 'target.meal_title'), readPath(contract, 'target.meal_slot')),
    )
    .filter(Boolean);
}

export function inventoryWarnings(preview: unknown): InventoryRebuildWarning[] {
  return readList(readRecord(preview).meals).flatMap((meal) => {
    const { slot, title, replacement_candidates } = readRecord(meal);
    return readList(replacement_candidates).flatMap((candidate) => {
      const { status, reason_code, from_item } = readRecord(candidate);
      const { food_id, name } = readRecord(from_item);
      const defaultReason = DEFAULT_REASON_BY_STATUS.get(readText(status));
      if (!defaultReason) return [];
      return {
        meal_slot: firstText(slot) || null,
        meal_title: firstText(title, slot) || null,
        food_id: firstText(food_id) || null,
        food_name: firstText(name, food_id) || null,
        reason_code: firstText(reason_code, defaultReason),
      };
    });
  });
}

/** `mealTitles` names the meals on offer in one text. */
export function nextDayHint(mealTitles: string, reasonCodes: readonly unknown[]) {
  const withoutOffer = reasonCodes.includes('no_unpurchased_remaining_meal_items')
    ? 'Завтрашний рацион уже помещается в доступные остатки.'
    : 'Для части завтрашнего рациона пока нет безопасной замены.';
  return {
    title: 'Завтра можно собрать из остатков',
    body: 'Сегодняшний день завершён. Завтрашние приёмы можно пересобрать из доступных остатков продуктов.',
    footer: mealTitles ? `Пересобрать завтра: ${mealTitles}. Ничего не меняю без кнопки.` : withoutOffer,
  };
}
