/** A position is a product at one place of a planned meal. The service's flags say who may change it. */
import { readNumber, readPositive } from '@/lib/mutationOutbox/readNumber';
import { firstText, readText } from '@/lib/read';
import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';

const BASE_SCOPES = ['family_member_base_item', 'my_family_base_item'];
export const RESTRICTION_SCOPES = ['family_member_restriction_replacement', 'my_family_restriction'];
export const RESTRICTION_REASONS = ['family_member_restriction', 'member_restriction'];
const LOCKING_REASONS = [
  'personal_replacement',
  'restriction_replacement',
  'allergy_replacement',
  'member_personal_replacement',
  'member_restriction_replacement',
  'family_item_owner_required',
];

export function sourceFoodId({ food_id, id, item_id, plan_food_id, source_food_id }: ShoppingSource): string {
  // The order matters: the first of these fields with text names the food, whatever the later ones
  // hold.
  return firstText(food_id, id, item_id, plan_food_id, source_food_id);
}

export function sourceMeal({ day_index, meal_index }: ShoppingSource) {
  // A missing index reads as 0, just like a real 0. Where the difference matters, `areNumbers` has
  // to be asked first, as `buildFamilyReplacementGroups` does.
  return { day_index: readNumber(day_index) ?? 0, meal_index: readNumber(meal_index) ?? 0 };
}

export function sourceSlotKey(source: ShoppingSource): string {
  const { day_index, meal_index } = sourceMeal(source);
  // Day 2, meal 1 and `cod_raw` give `2:1:cod_raw`. Portions with the same key are one food in one
  // meal.
  return [day_index, meal_index, sourceFoodId(source)].join(':');
}

export const sourceMember = (source: ShoppingSource) => firstText(source.portion_user_id, source.user_id);

export const areNumbers = (...values: unknown[]) => values.every((value) => readNumber(value) !== null);

export function totalGramsOf(parts: { grams?: unknown }[]): number {
  // A missing amount adds 0, so a gap in one part does not spoil the sum.
  return parts.reduce<number>((sum, { grams }) => sum + (readPositive(grams) ?? 0), 0);
}

/** Of several entries with one key the last stays, at the place of the first. */
export function lastOfEach<Entry>(entries: Entry[], keyOf: (entry: Entry) => string): Entry[] {
  // A `Map` keeps a key's first place when its value is overwritten: keys a, b, a give the third
  // entry, then the second.
  return [...new Map(entries.map((entry) => [keyOf(entry), entry])).values()];
}

const sourceScope = (source: ShoppingSource) => firstText(source.family_item_scope, source.replacement_scope);

/** What one member gets in place of a shared food that they can't eat. */
export function isStandIn(source: ShoppingSource): boolean {
  return (
    RESTRICTION_REASONS.includes(readText(source.replacement_reason)) ||
    RESTRICTION_SCOPES.includes(sourceScope(source))
  );
}

export function sourceIsFamilyBase(source: ShoppingSource): boolean {
  // The second case is a shared food that the owner's replacement touches; a source with a
  // `replaced_from_food_id` is left out of it.
  return (
    BASE_SCOPES.includes(sourceScope(source)) ||
    (source.family_base_affected_by_owner_replacement === true && !readText(source.replaced_from_food_id))
  );
}

export function sourceCanEditFamilyBase(source: ShoppingSource, viewerId: string): boolean {
  if (source.can_replace_by_viewer !== true) return false;
  // A flag from the service decides, even when it is false. Only without one is the answer worked
  // out from the scope and the member. Testing `viewerId` below keeps a viewer without an id from
  // matching a source without a member.
  if (typeof source.family_base_editable_by_owner === 'boolean') return source.family_base_editable_by_owner;
  return sourceIsFamilyBase(source) && !!viewerId && sourceMember(source) === viewerId;
}

export function sourceCanEditMemberRestriction(source: ShoppingSource): boolean {
  return (
    source.member_restriction_editable_by_viewer === true ||
    (source.can_replace_by_viewer === true && isStandIn(source))
  );
}

export function sourceHasReplacementLock(source: ShoppingSource): boolean {
  // Has to be asked first: the permission outweighs the signs of a lock below, so a source with
  // both it and a `replacement_id` is not locked.
  if (source.can_replace_by_viewer === true) return false;
  return (
    LOCKING_REASONS.includes(readText(source.replace_denied_reason)) ||
    !!firstText(source.replacement_id, source.replaced_from_food_id)
  );
}
