/*
 * Checks how paths turn into coarse screen names and product ids, including which name wins when
 * several patterns match and that the query is ignored.
 */
import { productRoute, screenName } from './journeyPaths';

test.each([
  ['/', 'welcome'],
  ['/(tabs)/', 'welcome'],
  ['/auth/email?returnTo=supply', 'auth'],
  ['/(tabs)/more/delivery', 'checkout'],
  ['/(tabs)/more/trainers', 'coaching'],
  ['/membership/notifications', 'membership'],
  ['/strength-setup', 'plan'],
  ['/more/support', 'menu'],
  ['/nutrition-day?from=plan', 'other'],
])('%s is reported as "%s"', (path, screen) => {
  expect(screenName(path)).toBe(screen);
});

// Refused are a missing or an extra segment, a space after decoding, an escape that cannot be
// decoded, and 129 characters, one over the limit.
test.each([
  ['/supply/p1/item/i7', 'i7'],
  ['/(tabs)/supply/p1/digital/course%3A1/', 'course:1'],
  ['/supply/p1', undefined],
  ['/supply/p1/item/i7/confirm', undefined],
  ['/supply/p1/item/two%20words', undefined],
  ['/supply/p1/item/%E0', undefined],
  [`/supply/p1/item/${'a'.repeat(129)}`, undefined],
])('the product of %s is %s', (path, product_id) => {
  expect(productRoute(path)).toEqual(product_id ? { program_id: 'p1', product_id } : null);
});
