/*
 * Checks the order in which candidates are offered, how a search narrows them, and the short text
 * that tells which places a change touches. The foods are bare records made by `food`, so an
 * expected order follows from ids, names and tags alone.
 */
import type { FoodReplacementCandidate } from '../planTab';
import { impactOf } from './replacementTarget';
import { filterFoodReplacementCandidates, rankFoodReplacementCandidates } from './rankCandidates';

/**
 * The name defaults to the id. per100 can stay null because ranking does not read it.
 */
const food = (id: string, name = id, raw = {}): FoodReplacementCandidate => ({
  id,
  name,
  per100: null,
  raw,
});
const idsOf = (foods: FoodReplacementCandidate[]) => foods.map(({ id }) => id);

test('other forms of the same food come first, then what is cooked alike; the old food itself is last', () => {
  const offered = ['rice_dry', 'chicken_breast_boiled', 'turkey_boiled', 'apple', 'chicken_breast_baked'];
  const foods = [...offered, 'chicken_breast_boiled_2'].map((id) => food(id));
  // By score: -1230 for the numbered form, -1070 baked, -230 turkey, 0 apple, 35 dry rice, and
  // 8770 for the old food itself. The spaces and capitals in the old id must not matter.
  expect(idsOf(rankFoodReplacementCandidates(foods, ' Chicken_Breast_Boiled '))).toEqual([
    'chicken_breast_boiled_2',
    'chicken_breast_baked',
    'turkey_boiled',
    'apple',
    'rice_dry',
    'chicken_breast_boiled',
  ]);
});

test('a dry food is no form of its numbered one: the method goes first, then the number', () => {
  const foods = ['rice_boiled', 'pasta_boiled', 'pasta_dry_7'].map((id) => food(id));
  // Both ids lose only their number and share the family "pasta_dry", while "pasta_boiled" becomes
  // "pasta".
  expect(idsOf(rankFoodReplacementCandidates(foods, 'pasta_dry_2'))[0]).toBe('pasta_dry_7');
  // Here "_dry" ends the id and goes first, then "_3", which leaves "rice" as for "rice_boiled".
  expect(idsOf(rankFoodReplacementCandidates(foods, 'rice_3_dry'))[0]).toBe('rice_boiled');
});

test('equal foods stand in the order of the Russian alphabet, those of one name as they came', () => {
  // None of these shares a family or method with "kiwi", so all score 0 and the names decide.
  const foods = [food('4', 'Яблоко'), food('3', 'Ёжевика'), food('2', 'Груша'), food('1', 'Груша')];
  expect(idsOf(filterFoodReplacementCandidates(foods, ' ', 'kiwi'))).toEqual(['2', '1', '3', '4']);
});

test('a search finds the whole name, then its beginning, then any mention, whichever "е" is typed', () => {
  const foods = [
    food('a', 'Каша', { tags: ['на мёде'] }),
    food('b', 'Медовик'),
    food('c', 'Мёд'),
    food('d', 'Рис'),
  ];
  expect(idsOf(filterFoodReplacementCandidates(foods, ' МЕД '))).toEqual(['c', 'b', 'a']);
  expect(idsOf(filterFoodReplacementCandidates(foods, 'мёд'))).toEqual(['c', 'b', 'a']);
});

test('no more than 24 are shown', () => {
  const foods = Array.from({ length: 30 }, (_, at) => food(`food_${at}`));
  expect(filterFoodReplacementCandidates(foods, '')).toHaveLength(24);
  expect(filterFoodReplacementCandidates(foods, 'food')).toHaveLength(24);
});

test('a change of the week names its first three places once each, and counts the others', () => {
  // Six different labels arise, since the empty source gives a bare "День" and the doubled day 1
  // counts once: three are named and three remain.
  const places = [1, 1, 2, 3, 4, 5].map((day_index) => ({ day_index, meal_title: 'Обед' }));
  const target = { familySourcesToReplace: [{}, ...places] } as Parameters<typeof impactOf>[0];
  const impact = impactOf(target).replaceAll('\u00a0', ' ');
  expect(impact).toBe('День · День 1 · Обед · День 2 · Обед · ещё 3');
});
