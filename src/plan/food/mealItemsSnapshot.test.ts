import { food } from './foodWindow.fixture';
import { mealItemsSnapshot } from './mealItemsSnapshot';

test.each([
  [{ name: 'Гречка', method: 'boiled' }, 'Гречка · варёный'],
  [{ name: 'Гречка варёная', method: 'boiled' }, 'Гречка варёная'],
  [{ name: 'Треска запеченная', state: 'Baked' }, 'Треска запеченная'],
  [{ name: 'Рис', food_id: 'rice_raw_dry_boiled', state: 'cooked' }, 'Рис · варёный'],
  [{ title: 'Лук', raw: { tags: ['Method:Fried'] } }, 'Лук · жареный'],
  [{ name: 'Молоко', subtitle: '2,5%', method: 'raw' }, 'Молоко · 2,5%'],
  [{ name: 'Молоко 2,5%', subtitle: '2,5%' }, 'Молоко 2,5%'],
  [{ name: 'Рис → Пшено → Гречка →' }, 'Гречка'],
  [{ food_id: 'kefir' }, 'kefir'],
  [{}, 'Продукт'],
])('%j is named %p', (item, name) => {
  expect(mealItemsSnapshot([{ ...item, grams: 1 }], {})).toMatchObject([{ name, title: name }]);
});

test('an item keeps its weighing and only the nutrients that are known; one without weight is left out', () => {
  const raw_equivalent = { method: 'boiled', raw_food_id: 'egg_raw', raw_grams: 120, purchase_form: 'piece' };
  const egg = { name: 'Яйцо', amount_g: 110, pieces: 2, piece_unit: 'шт', raw_equivalent };
  const per_100 = { calories: 155, p: 12.6, fiber_g: 0, iron_mg: 1.2, sugar_g: null };

  const items = mealItemsSnapshot([food('Соль', 0, 0), { ...egg, per_100 }], {});

  expect(items).toMatchObject([
    {
      id: 'item_1',
      food_id: null,
      grams: 110,
      food_method: 'boiled',
      display_grams: null,
      display_pieces: 2,
      display_piece_unit: 'шт',
      planned_raw_food_id: 'egg_raw',
      planned_raw_grams: 120,
      purchase_form: 'piece',
      macros: { kcal: 170.5, protein: 13.86, fat: 0, carbs: 0 },
      raw_equivalent,
      group_total_grams: null,
      group_members_count: null,
      member_portions: [],
    },
  ]);
  expect(items[0]?.per100).toEqual({ kcal: 155, protein: 12.6, fat: 0, carbs: 0, fiber_g: 0, iron_mg: 1.2 });
});

test("a family's total is the item's own, else that of the members who eat it", () => {
  const member_portions = [
    { user_id: 'anna', name: 'Анна', items: [{ family_item_index: 0, grams: 80 }] },
    {
      user_id: 'boris',
      items: [
        { name: 'Треска', item_index: null, grams: 200 },
        { name: 'Рис', grams: 120 },
      ],
    },
    { user_id: 'vera', items: [{ item_index: 0, grams: 0 }] },
  ];
  const items = [food('Рис', 130), { ...food('Треска', 105), household_total_grams: '350,5' }];

  expect(mealItemsSnapshot(items, { member_portions })).toMatchObject([
    {
      group_total_grams: 200,
      family_members_count: 2,
      member_portions: [
        { display_name: 'Анна', grams: 80 },
        { user_id: 'boris', display_name: null, grams: 120 },
      ],
    },
    { family_total_grams: 350.5, group_members_count: 1 },
  ]);
});
