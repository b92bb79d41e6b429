/*
 * Checks where the measurement form's starting values come from, and how a plan's week and
 * training days are read.
 */
import { normalizeProfile } from '@/lib/profile/profileRecord';
import { lastMeasuredReport, profileBaseline } from './measurementDraft';
import { progressPlanViewMeta } from './records/planMeta';
import { readProgressCheckin } from './records/progressCheckin';

test('the report’s fields begin with the newest weekly report that measured anything', () => {
  // The first is daily, the second comes from the profile's own form and the third measured
  // nothing. The last two share a date, so the later `ts` decides.
  const checkins = [
    { date: '2025-03-30', kind: 'daily', weight_kg: 70 },
    { date: '2025-03-30', kind: 'weekly', weight_kg: 71, source: 'body_input_screen' },
    { date: '2025-03-30', kind: 'weekly', weight_kg: 0 },
    { date: '2025-03-23', ts: '2025-03-23T08:00', kind: 'weekly', weight_kg: 72 },
    { date: '2025-03-23', ts: '2025-03-23T20:00', type: 'Weekly', weight_kg: 73 },
  ];
  expect(lastMeasuredReport(checkins.map(readProgressCheckin))).toMatchObject({ weight_kg: 73 });
});

test('the start of the plan is completed from the profile', () => {
  // The decimal comma is read as 82.5, the plan's own hips of 101 win over the profile's 100, and
  // a neck known nowhere is null.
  const profile = normalizeProfile({
    basic: { weight: '82,5' },
    measurements: { waist: 90, hips: 100 },
    plan_baseline_state: { baseline: { plan_start_ymd: '2025-03-03', measurements: { hips: 101 } } },
  });
  expect(profileBaseline(profile)).toMatchObject({
    date: '2025-03-03',
    weight_kg: 82.5,
    waist_cm: 90,
    hip_cm: 101,
    neck_cm: null,
  });
});

test('the plan’s week is counted in calendar days, also where the clocks have changed', () => {
  const weekOn = (server_today_ymd: string) =>
    progressPlanViewMeta({ plan_start_ymd: '2025-03-03', server_today_ymd }).systemWeekIndex;
  // April 7 is 35 days after the start, so week 5 counted from 0. Where an hour was skipped in
  // between, dividing elapsed time and rounding down would give 4. A day before the start stays at
  // 0.
  expect(['2025-03-18', '2025-04-06', '2025-04-07', '2025-03-01'].map(weekOn)).toEqual([2, 4, 5, 0]);
});

test.each([
  [{ next_training_days_pref: [3, 1, '5', 9, -1] }, [1, 3, 5]],
  [{ next_training_days_pref: null }, []],
  [{}, null],
])('next week’s days in the plan %j are %p', (plan, days) => {
  expect(progressPlanViewMeta(plan).nextTrainingDaysPref).toEqual(days);
});
