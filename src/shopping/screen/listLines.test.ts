import type { ShoppingWeek } from '@/lib/shopping/shoppingWeek';
import type { PurchaseFilter } from '../listView';
import { listLines, purchaseCounts } from './listLines';

const LIST = {
  groups: [
    { title: 'Молочное', items: [{ name: 'Творог' }, { name: 'Сгущёнка', is_purchased: true }] },
    { title: 'Крупы', items: [{ name: 'Рис', is_purchased: true }] },
    { title: '', items: [{ name: 'Кокосовое молоко' }, null] },
  ],
};

const shown = (list: ShoppingWeek, filter: PurchaseFilter, search = '') =>
  listLines(list, { filter, search, justTicked: [] }).map((line) =>
    line.kind === 'title' ? `# ${line.title}` : line.item.name,
  );

test.each([
  ['open', '', ['# Молочное', 'Творог', '# Продукты', 'Кокосовое молоко']],
  ['all', ' МОЛО ', ['# Молочное', 'Творог', 'Сгущёнка', '# Продукты', 'Кокосовое молоко']],
  ['all', 'рис', ['# Крупы', 'Рис']],
  ['all', 'сгущёнка ', ['# Молочное', 'Сгущёнка']],
  ['open', 'рис', []],
] as const)('filter %s and search "%s" leave their rows, and no empty group', (filter, search, lines) => {
  expect(shown(LIST, filter, search)).toEqual(lines);
});

test('a list without groups is one group, in which rows with the same key stay apart', () => {
  const list = { groups: [], items: [{ name: 'Рис' }, { name: 'Рис' }] };
  expect(shown(list, 'open')).toEqual(['# Продукты', 'Рис', 'Рис']);
  expect(
    new Set(listLines(list, { filter: 'all', search: '', justTicked: [] }).map(({ id }) => id)).size,
  ).toBe(3);
});

test.each([
  [undefined, { purchased: 2, total: 4, remaining: 2 }],
  [{ purchased_count: 0 }, { purchased: 0, total: 4, remaining: 4 }],
  [
    { purchased_count: 9, items_count: 7 },
    { purchased: 9, total: 7, remaining: 0 },
  ],
])("the service's summary %j goes before the counted rows", (purchased_summary, counts) => {
  expect(purchaseCounts({ ...LIST, purchased_summary })).toEqual(counts);
});
