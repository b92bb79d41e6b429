/*
 * Checks the calendar's rules on small plain records, without a screen or a service: when a held
 * week is asked for again, how a rebuilt week is merged, which day opens first, and how rests and
 * levels are worded.
 */
import { emptyState } from '@/lib/planStore/planStoreState';
import { normalizeStrengthGoal } from '@/lib/strength/strengthGoal';
import { getStrengthRestMeta } from '../day/strengthRest';
import { getLevelText } from '../loads';
import { mergeRefreshedStrengthCalendar, shouldRefreshStrengthCalendar } from './calendarRefresh';
import { buildStrengthCalendar, resolveDefaultStrengthDay } from './strengthCalendar';
import { focusOf } from './strengthFocus';

test.each([
  ['2025-05-12', true],
  [undefined, true],
  ['2025-05-13', false],
])(
  'after a check passed on 12 May, a day that waits for one on %s asks for a rebuild: %s',
  (day, rebuilds) => {
    // The row without a day shows that such a policy counts as already answered by the passed
    // check, not as one still ahead.
    const policy = { mode: 'assessment_pending', assessment_ymd: day };
    const plan = { week_plan: [{ workout: { strength_goal_activation_policy: policy } }] };
    const goal = normalizeStrengthGoal({
      verified_source: 'strength_assessment',
      verified_at: '2025-05-12T09:00:00Z',
    });
    // The refresh is fresh and its state empty, so only the goal and the waiting day can decide
    // the result.
    expect(shouldRefreshStrengthCalendar(plan, { outcome: 'fresh', state: emptyState() }, goal)).toBe(
      rebuilds,
    );
  },
);

test('a rebuilt week keeps the meals of the same week, and never those of another', () => {
  // Meals and workout carry the same word, so the merged day shows which week each came from.
  const week = (week_index: number, word: string) => ({
    week_index,
    week_plan: [{ meals: word, workout: word }],
  });
  expect(mergeRefreshedStrengthCalendar(week(1, 'old'), week(1, 'new'))).toMatchObject({
    week_plan: [{ meals: 'old', workout: 'new' }],
  });
  expect(mergeRefreshedStrengthCalendar(week(1, 'old'), week(2, 'new'))).toEqual(week(2, 'new'));
});

// The listed days are the 12th, the 13th with training, and the 19th from the second plan. A
// listed today opens itself, the 15th moves on to the 19th, and 1 June, with nothing ahead, falls
// back to the training day.
test.each([
  ['2025-05-12', '2025-05-12'],
  ['2025-05-15', '2025-05-19'],
  ['2025-06-01', '2025-05-13'],
])('on %s the calendar opens at %s', (today, expected) => {
  const work = { strength_focus: { enabled: true, day_type: 'training' } };
  const plan = { week_plan: [{ ymd: '2025-05-12' }, { ymd: '2025-05-13', workout: work }] };
  const days = buildStrengthCalendar(plan, { week_plan: [{ ymd: '2025-05-19' }] }, []);
  expect(resolveDefaultStrengthDay(days, today)?.ymd).toBe(expected);
});

// A range gives its middle, so 2–3 minutes are 150 seconds. Results stay within bounds: '5' is
// raised to 15, and 20 minutes, or 1200 seconds, are cut to 900. A readable hint wins over rest,
// and unreadable text gives 180.
test.each([
  [{ rest_seconds: 120 }, 120, '120'],
  [{ rest: '2–3 мин' }, 150, '2–3 мин'],
  [{ rest: '1:30' }, 90, '1:30'],
  [{ rest: '5' }, 15, '5'],
  [{ rest: '20 мин' }, 900, '20 мин'],
  [{ hint_text: 'Отдых: 150 сек между подходами', rest: '1 мин' }, 150, '150'],
  [{ hint_text: 'Отдых 2 спокойные минуты' }, 180, '3:00'],
  [{ rest: '', rest_label: '90 сек' }, 180, '3:00'],
])('the rest of %j is %d seconds', (focus, seconds, label) => {
  expect(getStrengthRestMeta({ workout: {}, strength: focusOf(focus) })).toEqual({ seconds, label });
});

// A missing weight is put into words for the weighted dip but left out for an unknown exercise.
test.each([
  ['bench_barbell', 102.5, 5, '102,5 кг общий вес × 5 повт.'],
  ['bench_dumbbell', 8, null, '8 кг на гантель'],
  ['weighted_dip', null, 8, 'без доп. веса × 8 повт.'],
  ['unknown', null, 5, '× 5 повт.'],
])('a level of %s is put into words', (exerciseId, weight_kg, reps, text) => {
  expect(getLevelText({ weight_kg, extra_weight_kg: null, reps }, exerciseId)).toBe(text);
});
