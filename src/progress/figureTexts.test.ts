/*
 * Pins the wording, rounding and fallbacks of the figure texts.
 */
import { deltaText, fmtNum, shortYmd } from './figureTexts';

test.each([
  [0.04, '0 кг'],
  [-0.05, '-0.1 кг'],
  [2, '+2.0 кг'],
  [-1.26, '-1.3 кг'],
  [null, 'нет тренда'],
])('a change of %p reads %p', (delta, text) => expect(deltaText(delta, ' кг')).toBe(text));

test('an unknown figure is a dash, and 0 is a figure', () => {
  // Plain `toFixed(1)` makes 1.1 of 1.15, whose binary value lies just below the half, so the
  // figure needs decimal rounding first.
  expect([fmtNum(null), fmtNum(0), fmtNum(1.15), fmtNum(89.5, 0)]).toEqual(['—', '0.0', '1.2', '90']);
});

test('a day is written without its year, and anything else as it came', () => {
  expect(['2025-03-07T08:00', 'w12', null].map(shortYmd)).toEqual(['07.03', 'w12', '']);
});
