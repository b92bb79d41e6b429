import { cleanPickupTitle } from './cleanPickupTitle';

test.each([
  ['Магазин ПЯТЁРОЧКА, 12', 'Пятерочка'],
  ['5Post • Перекрёсток', 'Перекресток'],
  ['5Post • AB12 — Киоск на углу', 'Киоск на углу'],
  ['5Post • AB12', ''],
  ['5Post на Садовой', '5Post на Садовой'],
])('the pickup point "%s" reads "%s"', (title, name) => {
  expect(cleanPickupTitle(title)).toBe(name);
});
