/*
 * Pins down the wording of a shopping row and of the week's heading, mostly at the edges:
 * unreadable or missing input, rounding, and which of several sources of text wins. The helpers
 * are pure, so each table pairs an input with the exact string or flag expected.
 */
import {
  fmtAmount,
  fmtMacro,
  hasSupplyHint,
  itemInventoryText,
  itemMembersText,
  itemPendingText,
  weekRangeLabel,
} from './rowTexts';

// The range spans seven days, both ends included, across a year's end and a short February. A date
// that doesn't exist is shown as it came, less its year.
test.each([
  [{ week_start_ymd: '2025-12-29T00:00:00' }, '29.12 — 04.01'],
  [{ plan_start_ymd: '2025-02-26' }, '26.02 — 04.03'],
  [{ week_start_ymd: '2025-02-30' }, '02-30'],
  [null, 'неделя'],
])('the week of %j reads %s', (list, text) => expect(weekRangeLabel(list)).toBe(text));

// The unit is chosen before rounding: 999.6 is below 1000, so it reads "1000 г" and not "1 кг".
test.each([
  [999.6, '', '1000 г'],
  [1000, ' ', '1 кг'],
  [1050, null, '1,1 кг'],
  [600, ' 10 шт ', '10 шт'],
  [-5, '', '—'],
  ['много', '', '—'],
])('%s g worded as %j reads %s', (grams, display, text) => expect(fmtAmount(grams, display)).toBe(text));

test('a macro has one decimal at most, and is 0 when unknown', () => {
  expect([12.46, 3, undefined].map(fmtMacro)).toEqual(['12,5', '3', '0']);
});

// Names go before meals, and meals before the count of sources; the fourth meal is cut off.
test.each([
  [{ manual_stock: true, members: ['Анна'] }, 'добавлено вручную'],
  [{ members: [' Анна ', { display_name: 'Олег', name: 'o' }, {}, null], meals: ['Обед'] }, 'Анна · Олег'],
  [{ members: [''], meals: ['Завтрак', 'Обед', 'Полдник', 'Ужин'] }, 'Завтрак · Обед · Полдник'],
  [{ sources: [{}, {}] }, 'несколько приёмов'],
  [{ members: 3, meals: 'Обед', sources: [{}] }, 'мой рацион'],
])('%j is for: %s', (item, text) => expect(itemMembersText(item)).toBe(text));

// Zero is a known rest and gets a dash, whereas null means that nothing is known and gives no
// text.
test.each([
  [{ is_purchased: true, inventory_available_grams: 1500 }, 'осталось 1,5 кг'],
  [{ is_purchased: true, inventory_available_grams: 0 }, 'осталось —'],
  [{ is_purchased: true, inventory_available_grams: null }, ''],
  [{ is_purchased: true, inventory_available_grams: 50, manual_stock: true }, ''],
  [{ inventory_available_grams: 50 }, ''],
])('the rest of %j reads "%s"', (item, text) => expect(itemInventoryText(item)).toBe(text));

test.each([
  [{ family_removal_pending: true }, 'сохраняется…'],
  [{ family_removal_pending: true, family_removal_receipt_accepted: true }, 'применено · обновляется'],
  [
    { family_replacement_pending: true, family_replacement_receipt_accepted: true },
    'применено · обновляется',
  ],
])('a row with %j says "%s"', (item, text) => expect(itemPendingText(item)).toBe(text));

// Ordinary food must not match: neither the role "protein" nor the word "белок" alone is enough.
test.each([
  [{ food_id: 'WHEY_80' }, true],
  [{ name: 'Протеин ванильный' }, true],
  [{ role: 'Supplement' }, true],
  [{ supply_link: { program_id: 'p1' } }, true],
  [{ food_id: 'egg', name: 'Яичный белок', role: 'protein' }, false],
])('%j comes from the supply: %s', (item, isSupply) => expect(hasSupplyHint(item)).toBe(isSupply));
