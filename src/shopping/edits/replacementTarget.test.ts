/*
 * Checks which target or refusal replacementTargetOf makes of a shopping row, and how
 * removalPositions orders the places of a removal. Rows are put together from small sources: at
 * gives the place and grams, while shared and STAND_IN add whose portion it is and who may change
 * it. Expectations go through toMatchObject, which ignores extra fields but still compares the
 * length of arrays, so a position too many fails a test.
 */
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import type { ListContext } from '../list/listState';
import { removalPositions } from './removalPositions';
import { replacementTargetOf } from './replacementTarget';

const HEAD = { hasActiveFamily: true, isFamilyList: true, isHead: true, viewerId: 'head' };
/**
 * The same member looking at their own list instead of the family's.
 */
const MINE = { ...HEAD, isFamilyList: false };

/**
 * The visible and the planned food differ on purpose, so that a mix-up of the two ids shows. The
 * extra fields come last and can override these, even with null.
 */
const at = (day_index: number, meal_index: number, more: object = {}) => ({
  food_id: 'rice_dry',
  plan_food_id: 'rice_boiled',
  day_index,
  meal_index,
  item_index: 0,
  grams: 50,
  ...more,
});
const shared = (portion_user_id: string, more: object = {}) => ({
  portion_user_id,
  family_item_scope: 'family_member_base_item',
  can_replace_by_viewer: true,
  family_base_editable_by_owner: true,
  ...more,
});
/**
 * Carries no permission of its own: a test that wants it editable adds can_replace_by_viewer.
 */
const STAND_IN = {
  portion_user_id: 'head',
  family_item_scope: 'family_member_restriction_replacement',
  replacement_reason: 'family_member_restriction',
  replaced_from_food_id: 'pasta',
};
const rice = (...sources: object[]) => ({ food_id: 'rice_dry', name: 'Рис', sources });

const targetOf = (
  item: ShoppingItem,
  context: Partial<ListContext>,
  removal = false,
  isRemovalBlocked = false,
) => replacementTargetOf(item, removal, { context: context as ListContext, isRemovalBlocked });

test.each([false, true])(
  'the head changes shared food once for each meal, counting all portions, and leaves even their own stand-ins (removal: %s)',
  (removal) => {
    const item = rice(
      at(0, 1, shared('head')),
      at(0, 1, shared('wife')),
      at(2, 1, shared('wife')),
      at(3, 0, { ...STAND_IN, can_replace_by_viewer: true, member_restriction_editable_by_viewer: true }),
    );

    expect(targetOf(item, HEAD, removal)).toMatchObject({
      mode: 'family_base',
      oldFoodId: 'rice_boiled',
      oldVisibleFoodId: 'rice_dry',
      positions: [{ day_index: 0 }, { day_index: 2 }],
      familyEditableGrams: 150,
      familyLockedGrams: 50,
    });
  },
);

test('stand-ins that the head may edit on the family list are changed in their own week, not for everybody', () => {
  const item = rice(
    at(0, 1, { ...STAND_IN, can_replace_by_viewer: true }),
    at(1, 1, { ...STAND_IN, portion_user_id: 'wife' }),
  );

  expect(targetOf(item, HEAD)).toMatchObject({ mode: 'week', positions: [{ day_index: 0 }] });
});

test('a supply product can only be removed', () => {
  expect(targetOf({ food_id: 'whey', sources: [at(0, 0)] }, {})).toMatchObject({ removalOnly: true });
});

test.each<[string, ...Parameters<typeof targetOf>]>([
  ['Не удалось определить продукт', { name: 'Рис' }, {}, false, false],
  ['сразу после обновления', rice(at(0, 0, shared('head'))), HEAD, true, true],
  ['только глава группы', rice(at(0, 0, shared('head'))), { ...HEAD, isHead: false }, false, false],
  ['из-за ваших ограничений', rice(at(0, 0, shared('head'))), MINE, false, false],
  ['нельзя удалить', rice(at(0, 0, STAND_IN)), HEAD, true, false],
  ['нельзя заменить', rice(at(0, 0, STAND_IN)), HEAD, false, false],
  ['нельзя заменить', rice(at(0, 0, shared('head', { grams: 0 }))), HEAD, false, false],
  ['нельзя заменить', rice(at(0, 0, shared('head', { day_index: null }))), HEAD, false, false],
  [
    'нельзя заменить',
    rice(at(0, 0, shared('wife', { family_base_editable_by_owner: undefined }))),
    HEAD,
    false,
    false,
  ],
])('refusal %#: «%s»', (text, item, context, removal, isBlocked) => {
  expect(targetOf(item, context, removal, isBlocked)).toMatchObject({ text: expect.stringContaining(text) });
});

test('removal goes from the last place to the first, rebalances each day at its end and leaves dishes alone', () => {
  // Out of order on purpose. The dish ingredient on day 5 and the source without an item index on
  // day 6 must drop out, leaving three places.
  const positions = [
    at(1, 0),
    at(4, 2),
    at(1, 2),
    at(5, 0, { recipe_source: 'plov' }),
    at(6, 0, { item_index: null }),
  ];

  const places = removalPositions({ positions, oldFoodId: 'rice_dry', oldGrams: 50 }).map(
    ({ place }) => place,
  );

  // These sources have no date, so days are told apart by day_index. Day 1 loses meal 2 first and
  // is rebalanced with meal 0, its last removal; day 4 has one removal, which does both. The
  // planned rice_boiled wins over the oldFoodId passed in.
  expect(places).toMatchObject([
    { day_index: 4, meal_index: 2, food_id: 'rice_boiled', rebalance_other_unconfirmed_meals: true },
    { day_index: 1, meal_index: 2, rebalance_other_unconfirmed_meals: false },
    { day_index: 1, meal_index: 0, rebalance_other_unconfirmed_meals: true },
  ]);
});
