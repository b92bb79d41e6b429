/*
 * Checks both answers for one item together, because they can differ: a gainer and egg whites have
 * a route without being supplements, and a role of 'protein' alone gives neither.
 */
import { draft } from './draftItem.fixture';
import { isSupplementItem, supplyRouteForItem } from './supplyRoute';

test.each([
  [{ name: 'Протеин' }, true, '/supply/protein_module'],
  [{ name: 'Порошок', kind: 'supplement' }, true, '/supply/protein_module'],
  [{ name: 'Креатин', kind: 'supplement' }, true, '/supply/creatine_module'],
  [{ name: 'Амилопектин' }, true, '/supply/carb_module'],
  [{ name: 'Гейнер' }, false, '/supply/mass_module'],
  [{ name: 'Яичные белки' }, false, '/supply/protein_module'],
  [{ name: 'Творог', role: 'protein' }, false, null],
])('%j: a supplement %s, supplied through %s', (fields, isSupplement, route) => {
  expect([isSupplementItem(draft(fields)), supplyRouteForItem(draft(fields))]).toEqual([isSupplement, route]);
});
