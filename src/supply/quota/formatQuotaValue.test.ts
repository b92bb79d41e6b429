/*
 * Pins how an amount is rounded, grouped and worded for each sort of unit.
 */
import { formatQuotaValue } from './formatQuotaValue';

test.each([
  [1500.4, 'kcal', '1 500 ккал'],
  [150, 'g', '150 г'],
  [2.25, 'kg', '2,3 кг'],
  [0, '', '0,0 кг'],
  [1200.5, 'порц.', '1 200,5 порц.'],
])('%d of "%s" reads "%s"', (value, unit, expected) => {
  // The formatter joins number and unit with a no-break space, the expected texts with a plain
  // one.
  expect(formatQuotaValue(value, unit).replace(/\s/g, ' ')).toBe(expected);
});
