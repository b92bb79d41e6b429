/*
 * Pins the numbers and wording of the header: how full a figure is, what is read aloud, and which
 * fallback text or date steps in when data is absent. The cases are tables of plain inputs, with
 * no rendering.
 */
import { weekRangeOf } from '../planDates';
import { goalLineOf, heroFigureOf, mealLabelsOf } from './heroFigures';

// 200.4 rounds to 200 and so is not over. 210 is 5 percent over and is raised to 10, while 900 is
// 350 percent over and is cut to 100.
test.each([
  [200, 50, 25, 0],
  [150, 50, 33.33333333333333, 0],
  [200, 200.4, 100, 0],
  [200, 210, 100, 10],
  [200, 300, 100, 50],
  [200, 900, 100, 100],
  [0, 50, 0, 0],
])('a target of %d with %d eaten fills %d from below and %d from above', (target, eaten, fill, overflow) => {
  expect(heroFigureOf('carbs', target, eaten)).toMatchObject({
    fillWidth: fill,
    overflowHeight: overflow,
    isOver: overflow > 0,
  });
});

test.each([
  [149.6, 50, '150', 'Белки: 50 из 150 г'],
  [150, 170, '150', 'Белки: 170 из 150 г, больше цели'],
  [0, 50, '—', 'Белки: цель не задана'],
])('a target of %d with %d eaten reads %s, and aloud "%s"', (target, eaten, text, spoken) => {
  expect(heroFigureOf('protein', target, eaten)).toMatchObject({ text, spoken });
});

// The eating window's label stands in when the hours are null, and a fixed word when the label is
// empty too.
test.each([
  [5, 8, '16/8', '5 приёма', '8 ч'],
  [null, null, '16/8', 'приёмы', '16/8'],
  [3, null, '', '3 приёма', 'режим'],
])(
  '%s meals in %s hours (%j) are "%s" and "%s"',
  (mealsPerDay, windowHours, eatingWindowLabel, ...labels) => {
    expect(Object.values(mealLabelsOf({ mealsPerDay, windowHours, eatingWindowLabel }))).toEqual(labels);
  },
);

test('the goal line says what the profile lacks', () => {
  expect(goalLineOf({ version: 2, goal: { goal: 'Похудение' } })).toBe('Похудение · уровень не задан');
  expect(goalLineOf(null)).toBe('цель не задана · уровень не задан');
});

const march = (count: number) => Array.from({ length: count }, (_, day) => ({ ymd: `2026-03-${10 + day}` }));

// Fourteen days are cut to seven, hence 16.03. Undated days take the plan's start before
// planStartYmd, and six days after 27.03 is 02.04.
test.each([
  ['two weeks of days', march(14), null, '', '10.03 — 16.03'],
  ['three days', march(3), null, '', '10.03 — 12.03'],
  ['undated days', [{}, {}], { week_start_ymd: '2026-03-27T00:00:00' }, '2026-01-01', '27.03 — 02.04'],
  ['no days', [], null, '2026-12-28', '28.12 — 03.01'],
  ['no date at all', [{}], {}, '', 'Неделя'],
])('the range of a week with %s', (_, rows, plan, planStartYmd, range) => {
  expect(weekRangeOf(rows, plan, planStartYmd)).toBe(range);
});
