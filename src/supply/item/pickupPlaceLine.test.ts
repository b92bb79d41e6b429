/*
 * Checks the one-line text of a pickup point, read by readPickupPoints so that absent fields get
 * their usual defaults.
 */
import { pickupPlaceLine } from './pickupPlaceLine';
import { readPickupPoints } from './returnParams';

test.each([
  [
    {
      title: '5POST • A1207 – Магазин у дома',
      provider_point_type: 'ISSUE_POINT',
      address_line: 'ул. Речная, 3',
    },
    'Магазин у дома · ПВЗ · ул. Речная, 3',
  ],
  [{ title: 'Пункт на Речной', provider_point_type: 'LOCKER' }, 'Пункт на Речной'],
])('%j reads "%s"', (point, expected) => {
  // The id is added because the reader drops points without one.
  const [read = null] = readPickupPoints([{ pickup_point_id: 'p', ...point }]);
  expect(pickupPlaceLine(read)).toBe(expected);
});
