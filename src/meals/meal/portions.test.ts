/*
 * Pins down the texts for a portion, ready, raw and for the family, and the ways a family's size
 * is read from a reply.
 */
import { activeFamilyMembersCount, portionTexts } from './portions';

const CHICKEN = { name: 'Куриная грудка запечённая', grams: 150 };
/**
 * Has no cooking word in its name, so its raw weight can come only from the `raw_equivalent`
 * given.
 */
const rice = (raw_equivalent: object) => ({ name: 'Рис', grams: 60, raw_equivalent });

// Raw grams are worked out before rounding: 100.04 * 1.22 = 122.05, shown as 122. With weights
// given, 60 * 150 / 120 = 75, and 60 * 80 / 100 = 48 where the ready weight is missing.
test.each([
  [CHICKEN, '150 г', '195 г (Куриная грудка)'],
  [{ name: 'Куриное филе жареное', grams: 150 }, '150 г', '202,5 г (Куриная грудка)'],
  [{ name: 'Фарш куриный тушёный', grams: 100 }, '100 г', '120 г (Курица)'],
  [{ food_id: 'shrimp_boiled', grams: '100,04' }, '100 г', '122 г (Креветки сырые)'],
  [{ name: 'Рис варёный', grams: 150 }, '150 г', ''],
  [{ name: 'Яйцо', grams: 130 }, '2 шт (≈ 130 г)', '2 шт (≈ 130 г сырого)'],
  [{ food_id: 'hen_egg', grams: 20 }, '1 шт (≈ 20 г)', '1 шт (≈ 20 г сырого)'],
  [{ food_id: 'quail_egg', grams: 20 }, '20 г', ''],
  [{ food_id: 'eggplant_baked', name: 'Баклажан', grams: 130 }, '130 г', ''],
  [rice({ raw_grams: 150, ready_grams: 120 }), '60 г', '75 г (сырого продукта)'],
  [rice({ raw_name: 'Рис СЫРОЙ', raw_grams: 80 }), '60 г', '48 г (Рис)'],
  [rice({ raw_name: 'Рис' }), '60 г', ''],
])('%j is weighed as "%s", and raw as "%s"', (item, ready, raw) => {
  // A family of 3 alone gives no family text, as these items carry no group amount.
  expect(portionTexts(item, 3)).toEqual({ ready, raw, family: '' });
});

// Two portions give (150 + 100) * 1.3 = 325. The last total, 150.04, is too close to the member's
// own 150 to count as shared.
test.each([
  [{ member_portions: [{ grams: 150 }, { grams: 100 }] }, 0, '325 г (Куриная грудка) · 2 участн.'],
  [{ group_total_grams: 300 }, 3, '390 г (Куриная грудка) · 3 участн.'],
  [{ group_total_grams: 300, group_members_count: 2 }, 3, '390 г (Куриная грудка) · 2 участн.'],
  [{ group_total_grams: 300 }, 1, ''],
  [{ group_total_grams: 150.04 }, 3, ''],
])('with %j and a family of %i, the family needs "%s"', (group, familySize, text) => {
  expect(portionTexts({ ...CHICKEN, ...group }, familySize).family).toBe(text);
});

// A member without a status counts as active, and an empty list gives way to the stated count.
test.each([
  [{ family: { members: [{}, { status: 'active' }, { status: 'left' }] } }, 2],
  [{ family: { members: [] }, members_count: 4 }, 4],
  [null, 0],
])('%j is a family of %i', (reply, count) => expect(activeFamilyMembersCount(reply)).toBe(count));
