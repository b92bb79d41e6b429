/*
 * Checks the short texts shown for a supply tier and its product: badge, stock label, reservation
 * note, package weight and nutrition figures. Where a case needs a record, the record readers
 * build it from a raw object, so reading and wording are tested together.
 */
import { readProductInfo } from '../records/productFacts';
import { readSupplyFlavors } from '../records/supplyItem';
import { readSupplyItemDetail } from '../records/supplyItemDetail';
import { readParticipationTiers } from '../records/supplyTier';
import { supplyNutritionRows, supplyProductDetails } from './productDetails';
import { getTierStockLabel } from './tierStock';
import {
  buildTierReservationMetrics,
  formatTierLevelTitle,
  formatTierReservationConfirmation,
  formatTierSupplyVolume,
} from './tierTexts';

/**
 * Lets the expected strings use ordinary spaces where the formatters put non-breaking ones.
 */
const plain = (text: string) => text.replaceAll('\u00a0', ' ');

/**
 * The reader takes a list, and the throw makes a dropped record fail here instead of later as an
 * undefined tier.
 */
function tierOf(fields: object) {
  const [tier] = readParticipationTiers([fields]);
  if (!tier) throw new Error('No tier');
  return tier;
}

test.each([
  ['m-набор', 'M'],
  ['XL', 'XL'],
  ['xl – на месяц', 'XL'],
  ['Large', 'Large'],
])('the tier «%s» wears the badge %s', (title, badge) => {
  expect(formatTierLevelTitle(title)).toBe(badge);
});

// Permission to order at zero outweighs is_available being false, while a quantity of 5 does not.
// A stock key holding null still counts as a configured stock, unlike no key at all.
test.each([
  [{ stock: { qty_available: 0, allow_order_when_zero: true, is_available: false } }, 'Скоро закончится'],
  [{ stock: { qty_available: 5, is_available: false } }, 'Нет в наличии'],
  [{ stock_available_qty: null }, 'Нет в наличии'],
  [{}, 'Склад не настроен'],
])('a tier with %j says «%s»', (tier, label) => {
  expect(getTierStockLabel(tierOf(tier))).toBe(label);
});

// A figure of 0 is left out, so 1200 g of protein with 0 carbs gives one figure; 5000.4 kcal is
// shown rounded.
test.each([
  [{ protein_eq_g: 1200, carb_eq_g: 0 }, 1, 'После оплаты белковой квоты: 1 200 г'],
  [
    { protein_eq_g: 90, carb_eq_g: 80, kcal_eq: 5000.4 },
    3,
    'После оплаты белковой квоты: 90 г / углеводной квоты: 80 г Энергетическая ценность объёма: 5 000 ккал',
  ],
  [{}, 0, ''],
])('a tier that books %j has %i figures and says «%s»', (reservation_preview, count, note) => {
  const { reservation_preview: preview } = tierOf({ reservation_preview });
  expect(buildTierReservationMetrics(preview)).toHaveLength(count);
  expect(plain(formatTierReservationConfirmation(preview, ' После   оплаты '))).toBe(note);
  expect(formatTierReservationConfirmation(preview, ' ')).toBe('');
});

test('a package without a weight says so', () => {
  expect([1800, 0, null].map((grams) => plain(formatTierSupplyVolume(grams)))).toEqual([
    '1 800 г смеси',
    'Вес не указан',
    'Вес не указан',
  ]);
});

test('the composition is the flavour’s, then the item’s, then the programme’s; what nobody knows is a dash', () => {
  const detail = readSupplyItemDetail({
    ...{ ok: true, program: { id: 'p' }, profile_preview: {}, rules: {} },
    item: { id: 'i', kcal_per100: 389, protein_per100: 20.5, fat_per100: 7, info: { composition: 'Молоко' } },
  });
  // The 0 kcal is a real figure and hides the item's 389. The fat given as text is unusable and
  // ends as a dash, not as the item's 7. Protein is absent here, so the item's 20.5 is used.
  const [flavor] = readSupplyFlavors([{ kcal_per100: 0, fat_per100: '7', info: { composition: '' } }]);
  const details = supplyProductDetails(detail!.item, flavor, readProductInfo({ description: 'Порция 30 г' }));
  expect(details).toMatchObject({ composition: '', description: 'Порция 30 г' });
  expect(supplyNutritionRows(details).map(({ text }) => plain(text))).toEqual(['0', '20,5 г', '—', '—']);
});
