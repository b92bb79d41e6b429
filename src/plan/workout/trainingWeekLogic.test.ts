/*
 * Checks the weekly explanation through its one public function, comparing the message with the
 * shared paragraph constants. The tables cover the stage by week number, the order in which plan
 * and profile are consulted, and the limit on named muscle groups.
 */
import { buildTrainingWeekLogic } from './trainingWeekLogic';
import {
  EXPERIENCE_PARAGRAPHS,
  GOAL_PARAGRAPHS,
  RETURNING_PARAGRAPHS,
  STATE_PARAGRAPHS,
} from './trainingWeekTexts';

const explain = (apiPlan: unknown, profile: unknown = null, week: unknown[] = []) =>
  buildTrainingWeekLogic({ apiPlan, profile, week });

// Seven paragraphs are expected even with no profile and no week, since each missing fact has a
// default text.
test.each([
  [undefined, 'вход в режим'],
  [1, 'адаптация'],
  [3, 'рабочая прогрессия'],
  [4, 'закрепление'],
  [9, 'динамическая стратегия'],
])('week %p is about %s, in seven paragraphs', (week_index, stage) => {
  const { title, message } = explain({ week_index });
  expect(title).toBe(`Тренировки: ${stage}`);
  expect(message.split('\n\n')).toHaveLength(7);
});

/**
 * Two finished days are needed to get past the low engagement check, which comes before the weekly
 * status is read.
 */
const TWO_DONE = { week_index: 1, training_state: { completed_days: [0, 2] } };

// Where both sides speak, the plan wins: its returning: false overrides the profile's '1_3m'.
test.each([
  [{ experience: 'Advanced' }, { goal: { experience: 'Новичок' } }, EXPERIENCE_PARAGRAPHS.advanced],
  [{}, { goal: { experience: 'Новичок' } }, EXPERIENCE_PARAGRAPHS.beginner],
  [{}, { goal: 'Похудение' }, GOAL_PARAGRAPHS.cut],
  [{}, { goal: {}, basic: { goal: 'Рекомпозиция' } }, GOAL_PARAGRAPHS.recomp],
  [{}, { goal: { returning: '1_3m' } }, RETURNING_PARAGRAPHS.afterBreak],
  [{ returning: false }, { returning: '1_3m' }, RETURNING_PARAGRAPHS.withoutBreak],
  [{ week_index: 1, weekly_decision: { tiers: { Recovery: 'LOW' } } }, {}, STATE_PARAGRAPHS.low_recovery],
  [
    { ...TWO_DONE, training_state: { completed_days: [0] }, progress_week: { status: 'progress' } },
    {},
    STATE_PARAGRAPHS.low_engagement,
  ],
  [{ ...TWO_DONE, weekly_status: { status: 'regressing' } }, {}, STATE_PARAGRAPHS.regressing],
  [{ week_index: 0 }, {}, STATE_PARAGRAPHS.stable],
])('the plan %j and the profile %j get their paragraph', (plan, profile, paragraph) => {
  expect(explain(plan, profile).message).toContain(paragraph);
});

// The last week matches five groups. The three named follow the order of the FOCUSES table, not
// that of the days.
test.each([
  [[], 'калибровка режима, восстановление и техника'],
  [[{ workout: { kind: 'strength' } }], 'общая силовая база и техника'],
  [
    ['run', 'plank', 'row', 'bench press', 'Squat'].map((name) => ({ workout: { items: [{ name }] } })),
    'нижняя часть тела, жимовые мышцы, тяговые мышцы и спина',
  ],
])('the focus names at most three groups (%#)', (week, focus) => {
  expect(explain({}, null, week).message).toContain(`Фокус недели: ${focus}.`);
});
