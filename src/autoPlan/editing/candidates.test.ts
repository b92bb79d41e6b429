/*
 * Checks two sources of replacements for a draft item: the quick ones made from the item's own
 * macros, and those read from the service's answer. Both are compared by position, because the
 * order in which they are offered is part of the behaviour.
 */
import { draftItemAmountText } from '../draft/amountText';
import { draft } from '../draft/draftItem.fixture';
import { replacementCandidatesForItem } from './quickCandidates';
import { backendReplacementCandidatesForItem, draftReplacementLookupId } from './serverCandidates';

describe('quick candidates', () => {
  // The samples are led by protein, carbs and fat in turn, and each draws different foods: turkey,
  // buckwheat and olive oil.
  const meat = { grams: 150, kcal: 170, protein: 30, fat: 5 };
  const grain = { grams: 200, kcal: 220, protein: 6, fat: 2, carbs: 40 };
  const nuts = { grams: 30, kcal: 180, protein: 5, fat: 15, carbs: 4 };

  // The number is the index in the list of candidates. Amounts follow the item: 200 g of grain
  // with 220 kcal lead to 230 g of buckwheat with the same 220 kcal. An item of 0 g still gets a
  // candidate with a weight.
  test.each([
    [
      meat,
      0,
      {
        name: 'Индейка варёная',
        grams: 150,
        kcal: 158,
        protein: 34,
        fat: 3,
        carbs: 0,
        food_method: 'boiled',
      },
    ],
    [{ grams: 0 }, 2, { name: 'Творог 5%', grams: 126, kcal: 100, carbs: 0 }],
    [{ ...meat, grams: 60 }, 4, { name: 'Яйцо варёное', grams: 70 }],
    [{ protein: 10, carbs: 30 }, 3, { name: 'Рыба запечённая' }],
    [grain, 0, { name: 'Гречка варёная', grams: 230, kcal: 220, carbs: 32 }],
    [{ carbs: 1 }, 2, { name: 'Картофель печёный', kcal: 70, carbs: 0 }],
    [nuts, 1, { name: 'Оливковое масло', grams: 8, protein: 0, fat: 20, carbs: 0 }],
  ])('for %j, number %d is %j', (fields, position, expected) => {
    expect(replacementCandidatesForItem(draft(fields))[position]).toMatchObject(expected);
  });

  test('remember the first name of the item, and none of its weights', () => {
    // The raw weight of 70 and the family total of 500 belong to the old food. If a candidate
    // inherited them, they could show up in the amount texts below.
    const item = draft({ ...grain, beforeName: 'Рис', planned_raw_grams: 70, groupTotalGrams: 500 });
    const candidates = replacementCandidatesForItem(item);
    expect(candidates.map(draftItemAmountText)).toEqual([
      '230 г',
      '240 г',
      '220 г',
      '230 г',
      '240 г',
      '210 г',
    ]);
    // An item that was itself a replacement passes on its first name, so a chain of replacements
    // still points to the original food.
    expect(candidates[5]).toMatchObject({
      id: 'lunch_x_0_candidate_5',
      beforeName: 'Рис',
      state: 'replaced',
    });
    expect(candidates[5]).not.toHaveProperty('groupTotalGrams');
  });
});

describe('the service’s candidates', () => {
  const item = draft({ food_id: 'cod', name: 'Треска', grams: 150 });
  const food = (food_id: string, name: string, fields = {}) => ({
    food_id,
    name,
    title: name,
    per100: { kcal: 100, p: 20 },
    ...fields,
  });
  // The variants belong to the old food and the items are other foods; both end up in one list.
  const candidatesOf = (items: object[], variants: object[] = []) =>
    backendReplacementCandidatesForItem(item, { items, old_food: { variant_group: { variants } } });

  // The way of cooking may come from the name, a tag or a variant's subtitle. Boiled foods precede
  // stewed and fried ones, and the dry one ends the list. Ёрш stands between Елец and Язь, where a
  // comparison by character codes would put it first. Тофу precedes Сыр against both the alphabet
  // and the handed order, so the name is not the sole tie-breaker.
  test('begin with the same food, then go by the way of cooking and the name', () => {
    const items = [
      food('a', 'Рис', { state: 'dry' }),
      food('b', 'Сыр'),
      food('c', 'Тофу'),
      food('d', 'Щука жареная'),
      food('e', 'Хек', { variant_group: { variants: [food('e1', 'Хек', { subtitle: 'тушёный' })] } }),
      food('f', 'Ёрш', { tags: ['boiled'] }),
      food('g', 'Елец варёный'),
      food('h', 'Язь варёный'),
    ];
    const names = candidatesOf(items, [food('cod_raw', 'Треска')]).map(({ name }) => name);
    expect(names).toEqual([
      'Треска',
      'Елец варёный',
      'Ёрш',
      'Язь варёный',
      'Хек тушёный',
      'Щука жареная',
      'Тофу',
      'Сыр',
      'Рис',
    ]);
  });

  test('leave out the food itself, repeats and what has no nutrition, and end at twelve', () => {
    const useless = [
      food('cod', 'Треска'),
      food('hake', 'Хек'),
      food('', 'Без кода'),
      food('ice', 'Лёд', { per100: {} }),
    ];
    // The array match also checks the length, so hake, handed twice, has to come out once.
    expect(candidatesOf(useless, [food('hake', 'Хек')])).toMatchObject([
      { id: 'candidate_hake_0', beforeName: 'Треска' },
    ]);
    expect(candidatesOf(Array.from({ length: 15 }, (_, n) => food(`f${n}`, 'Рыба')))).toHaveLength(12);
  });

  // The service's weight replaces the item's 150 g. A suggested energy of 0 is passed over for the
  // computed 180 kcal, but the suggested protein of 33 is kept, where 20 per 100 g would give 36.
  test.each([
    [{}, { grams: 150, kcal: 150 }],
    [{ calculation: { new_grams: 120 } }, { grams: 120, kcal: 120 }],
    [
      { suggested_grams: 180, suggested_macros: { kcal: 0, p: 33 } },
      { grams: 180, kcal: 180, protein: 33 },
    ],
  ])('with %j have %j', (fields, expected) => {
    expect(candidatesOf([food('hake', 'Хек', fields)])).toMatchObject([expected]);
  });
});

test('an item without a food id is looked up by its own, less the meal', () => {
  // The meal is recognised in spite of its capital letter, and the position at the end stays.
  expect(draftReplacementLookupId(draft({ id: 'Breakfast_abc_0' }))).toBe('abc_0');
});
