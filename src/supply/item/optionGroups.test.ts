/*
 * Checks how items are folded into cards and which buttons each card gets. Raw objects pass
 * through readSupplyItems first, so the reader's defaults take part in the result.
 */
import { readSupplyItems } from '../records/supplyItem';
import { compactSupplyGroups } from './optionGroups';

const flavor = (title: string, id = title) => ({ id, title });

/** Each card as its title and its buttons. */
const cards = (...items: object[]) =>
  compactSupplyGroups(readSupplyItems(items)).map(({ title, choices }) => [
    title,
    ...choices.map(({ label, count, flavorMode }) => [label, count, flavorMode]),
  ]);

test('a product with and without flavour is one card, whose order the service decides', () => {
  const plain = {
    title: 'Протеин\u00a0БЕЗ ВКУСА',
    variant_sort: 1,
    flavors: [flavor('Нейтральный', 'whey_plain')],
  };
  const flavored = {
    title: 'Протеин со вкусом',
    variant_sort: 2,
    flavors: [flavor('Ваниль'), flavor('Какао')],
  };
  // Sorts between the two protein items, yet comes second: a card stands where its first item
  // does, here at 1.
  const bar = { title: 'Батончик', variant_sort: 1.5, flavors: [flavor('Ваниль')] };
  expect(cards(flavored, bar, plain)).toEqual([
    ['Протеин', ['Без вкуса', 0, 'plain'], ['Выбрать вкус', 2, 'flavored']],
    ['Батончик', ['Ваниль', 0, 'flavored']],
  ]);
  // A different kind keeps equal titles apart, while a shared group_key joins unlike ones.
  expect(cards({ ...plain, kind: 'physical' }, flavored)).toHaveLength(2);
  expect(cards({ ...bar, group_key: 'a' }, { ...plain, group_key: 'a' })).toHaveLength(1);
});

// Two plain flavours still make one button without a badge, and a blank title is not used as a
// label. Without a flavour list, flavors_count supplies the 4.
test.each([
  [{ flavors: [flavor('Без вкуса'), flavor('Без вкусовых добавок')] }, ['Без вкуса', 0, 'plain']],
  [{ flavors: [flavor(' ', 'a')] }, ['Выбрать вкус', 0, 'flavored']],
  [{ flavors_count: 4 }, ['Выбрать вкус', 4, null]],
  [{}, ['Выбрать вариант', 0, null]],
])('the item %j is chosen by %j', (item, button) => {
  expect(cards({ title: 'Протеин', ...item })).toEqual([['Протеин', button]]);
});
