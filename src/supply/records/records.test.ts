/*
 * Checks how a tier's stock and an enrollment's sums are read when fields are missing, empty,
 * renamed or of another type.
 */
import { readSupplyEnrollment } from './supplyEnrollment';
import { readParticipationTiers } from './supplyTier';

// A null quantity counts as 0, an absent one stays null. An empty `stock` record alone makes the
// tier configured, and the "7" beside it still gives the quantity.
test.each([
  ['unknown to the warehouse', {}, { is_configured: false, qty_available: null }],
  ['sold out', { stock_available_qty: null }, { is_configured: true, qty_available: 0 }],
  [
    'described by a record without a quantity',
    { stock: {}, stock_available_qty: '7' },
    { is_configured: true, qty_available: 7 },
  ],
  [
    'described under the other name',
    { stock_snapshot: { qty_available: 0, allow_order_when_zero: true } },
    { is_configured: true, qty_available: 0, allow_order_when_zero: true },
  ],
])('tells a tier that is %s', (_, tier, expected) => {
  expect(readParticipationTiers([tier])[0]?.stock).toMatchObject(expected);
});

// Sums are stricter than stock: "3190" isn't parsed here, though "7" is above.
test('an enrollment whose total came as text has no total', () => {
  const enrollment = readSupplyEnrollment({ total_payable_rub: '3190', target_contribution_rub: 3000 });
  expect(enrollment).toMatchObject({ total_payable_rub: null, target_contribution_rub: 3000, flavor: null });
});
