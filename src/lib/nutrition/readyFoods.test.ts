/*
 * Checks which foods a meal search offers: raw, dry and uncut pork entries go, repeats collapse to
 * the first, and empty groups disappear.
 */
import { filterReadyFoods, filterReadyGroups } from './readyFoods';

// A method outranks a state, so boiled rice marked dry stays. Raw almonds stay because the name
// pattern wants a blank before the word.
test.each([
  [{ name: 'Гречка (сухая)' }, false],
  [{ name: 'Грибы сырые' }, false],
  [{ name: 'Огурец', state: 'raw' }, false],
  [{ name: 'Рис', method: 'boiled', state: 'dry' }, true],
  [{ name: 'Сухофрукты' }, true],
  [{ name: 'Сырой миндаль' }, true],
  [{ name: 'Свинина' }, false],
  [{ name: 'Свинина нежирная' }, false],
  [{ name: 'Свинина постная, рёбра' }, true],
  [{ name: 'Свинина тушёная' }, true],
])('%j is offered: %s', (food, isOffered) => {
  expect(filterReadyFoods([food])).toHaveLength(Number(isOffered));
});

// Cooking words are stripped from the name as whole words, so вареники keeps its own key.
test('one food cooked one way is offered once', () => {
  const foods = [
    { id: 'own', name: 'Рис', method: 'boiled' },
    null,
    { id: 'repeat', name: 'Варёный рис, готовый', method: 'boiled' },
    { id: 'other way', name: 'Рис', method: 'fried' },
    { id: 'other word', name: 'Рис вареники', method: 'boiled' },
  ];
  expect(filterReadyFoods(foods).map(({ id }) => id)).toEqual(['own', 'other way', 'other word']);
});

test('a group without a ready food is dropped', () => {
  const [raw, baked] = [
    { name: 'Треска', state: 'raw' },
    { name: 'Треска', method: 'baked' },
  ];
  const groups = [{ title: 'Треска', variants: [raw, baked] }, { variants: [raw] }, {}];
  expect(filterReadyGroups(groups)).toEqual([{ title: 'Треска', variants: [baked] }]);
});
