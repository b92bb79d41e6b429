/*
 * Checks which days the strip shows, how they are counted and which mark each one gets. The cells
 * come from the real derivation of the tab's state and not from a hand-made state, so a change in
 * either step can fail these tests.
 */
import type { JsonRecord } from '@/lib/read';
import { createDerivation } from '../../state/derivation';
import { NO_MEMBER, type PlanTabFacts } from '../../state/planTabState';
import { dayCellsOf } from './dayCells';

/**
 * Fifth day of the default week that starts on the 10th, so its day_index is 4.
 */
const TODAY = '2026-03-14';
const STRENGTH = { kind: 'strength', title: 'Ноги' };
const ALL_EATEN = { items: [{ meal_slot: 'lunch', confirmed: true }] };

/**
 * The extra fields are spread last, so a case can replace the workout or add flags on all seven
 * days.
 */
const weekFrom = (firstDate: number, fields: JsonRecord = {}) =>
  Array.from({ length: 7 }, (_, day_index) => ({
    ymd: `2026-03-${firstDate + day_index}`,
    day_index,
    meals: [{ meal_slot: 'lunch' }],
    workout: STRENGTH,
    ...fields,
  }));

/**
 * Each call makes its own derivation, so no case can lean on another's result. The given plan
 * fields and facts override the defaults.
 */
function cellsOf(plan: JsonRecord, facts: Partial<PlanTabFacts> = {}) {
  const apiPlan = { week_index: 2, server_today_ymd: TODAY, week_plan: weekFrom(10), ...plan };
  const tab = { isFocused: true, focusCount: 1, midnightCount: 0, link: {}, familyStateResolved: true };
  return dayCellsOf(createDerivation()({ ...NO_MEMBER, ...tab, apiPlan, ...facts }));
}

const todayOf = (...args: Parameters<typeof cellsOf>) => cellsOf(...args).find((cell) => cell.isToday);

// Day 5 is 15.03, which is done. Days 0 and 1 share their index with 17.03 and 18.03, and 19.03 is
// fully eaten, yet none of these previews may take a mark.
test('with the next week known the days run on from today, and its days carry no mark of this week', () => {
  const rows = weekFrom(17, { scheduled_next_week: true, conservative_strategy_preview: true });
  const cells = cellsOf(
    { training_state: { completed_days: [0, 1, 5] } },
    {
      comingWeek: { rows, isPromoted: false, currentWeekAcknowledged: false },
      weekLogs: { '2026-03-19': ALL_EATEN },
    },
  );
  expect(cells.map(({ spoken, mark }) => [spoken, mark])).toEqual([
    ['Д18, 14.03, сегодня', 'complete'],
    ['Д19, 15.03, тренировка выполнена', 'done'],
    ['Д20, 16.03', null],
    ['Д21, 17.03, превью', null],
    ['Д22, 18.03, превью', null],
    ['Д23, 19.03, превью', null],
    ['Д24, 20.03, превью', null],
  ]);
});

// Week 2 counts 10.03 as 14, so 17.03, seven days later, is 21.
test('a coming week that stands alone is counted on from the week of the plan', () => {
  const comingWeek = {
    rows: weekFrom(17, { scheduled_next_week: true }),
    isPromoted: true,
    currentWeekAcknowledged: false,
  };
  expect(cellsOf({ week_start_ymd: '2026-03-10' }, { comingWeek })[0]?.title).toBe('Д21');
});

// Index 4 is today. An open training outranks eaten meals; on a rest day the meals decide.
test.each([
  ['a training to do, though all is eaten', STRENGTH, [], ALL_EATEN, 'complete'],
  ['its training done', STRENGTH, [4], {}, 'done'],
  ['rest', { kind: 'rest' }, [], {}, null],
  ['rest, and all eaten', { kind: 'rest' }, [], ALL_EATEN, 'done'],
])('the mark of today with %s', (_, workout, completed_days, log, mark) => {
  const plan = { week_plan: weekFrom(10, { workout }), training_state: { completed_days } };
  expect(todayOf(plan, { weekLogs: { [TODAY]: log } })?.mark).toBe(mark);
});

// The second case has neither a start nor today's date, so week and day index keep the ids apart.
test('days without a date are counted from the start of the week, or stand undated and apart', () => {
  const week_plan = [{}, {}];
  expect(cellsOf({ week_plan, week_start_ymd: '2026-03-31' }).map((cell) => cell.dateLabel)).toEqual([
    '31.03',
    '01.04',
  ]);
  expect(cellsOf({ week_plan, server_today_ymd: '' })).toMatchObject([
    { id: 'day_w2_di0_no_ymd', dateLabel: '', isToday: false },
    { id: 'day_w2_di1_no_ymd', dateLabel: '', isToday: false },
  ]);
});
