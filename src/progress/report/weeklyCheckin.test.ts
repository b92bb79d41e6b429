/*
 * Checks what weeklyCheckinOf makes of a service payload, with and without a week transition, and
 * how typed measurements are parsed. Most cases go through standing, which runs a small payload
 * through readProgressPayload and deriveProgress first, so the real readers take part and only the
 * payload is made up. The expected dates and countdowns all hang on the frozen clock.
 */
import { localToday } from '@/lib/localDay';
import { readProgressPayload } from '../progressPayload';
import { deriveProgress } from '../progressState';
import { parseMeasurements, weeklyCheckinOf } from './weeklyCheckin';

// The time has no offset, so it is read as local noon and localToday gives 2025-04-07 in whatever
// zone the tests run.
beforeEach(() => jest.useFakeTimers({ now: new Date('2025-04-07T12:00:00') }));

/**
 * The daily check-in of 2025-04-06 holds steps alone, so it never counts as a measured one; only
 * lastReport, with its waist, does. The extra fields are spread last and can replace the payload's
 * own.
 */
function standing(weekTransition: object | null, lastReport?: string, fields: object = {}) {
  const loaded = readProgressPayload({
    planMeta: { weekTransition, planStartYmd: '2025-03-03', serverTodayYmd: '2025-04-07' },
    checkins: [
      { date: '2025-04-06', kind: 'daily', steps: 8000 },
      ...(lastReport ? [{ date: lastReport, kind: 'weekly', waist_cm: 88 }] : []),
    ],
    ...fields,
  });
  const edits = { typedMeasurements: null, chosenTrainingDays: null, selectedWeekKey: '', detailMode: null };
  return weeklyCheckinOf(
    deriveProgress({
      ...edits,
      phase: { kind: 'idle' },
      refreshing: false,
      todayYmd: localToday(),
      loaded,
    }),
  );
}

const debt = { week_index: 4, week_start_ymd: '2025-03-31', week_end_ymd: '2025-04-06' };

// In the last-day case 6.5 is floored to 6; on day 2 the badge counts 6 - 2 = 4 days. The unknown
// day has neither an index nor a week end nor a measured check-in, so its note falls back to
// today.
test.each([
  [
    'a debt',
    { missed_weekly_checkin: true, weekly_debt: debt },
    'долг',
    /^Закрываем .*: 2025-03-31 — 2025-04-06\./,
  ],
  ['a due week', { needs_weekly_checkin: true }, 'доступно', /^Заполните замеры/],
  ['a reported week', { has_current_weekly_unlock: true, plan_today_day_index: 6 }, 'готово', /^$/],
  [
    'the last day',
    { plan_today_day_index: 6.5, week_end_ymd: '2025-04-13' },
    'сегодня',
    /день 6 из 6.*2025-04-13\.$/,
  ],
  ['a day before', { plan_today_day_index: 2 }, 'через 4д', /^Сейчас день 2 из 6/],
  ['an unknown day', {}, 'по плану', /откроются по плану: 2025-04-07\.$/],
])('the plan tells of %s', (_, transition, badge, note) => {
  const { weeklyReportBadge, weeklyCheckinNote } = standing(transition);
  expect([weeklyReportBadge, weeklyCheckinNote]).toEqual([badge, expect.stringMatching(note)]);
});

// From 2025-03-31 to today is 7 days, so the report is open; from 2025-04-01 it is 6, which leaves
// 1. The plan started 35 days ago, five full weeks, hence week 5.
test.each([
  ['2025-03-31', true, 'доступно'],
  ['2025-04-01', false, 'через 1д'],
  ['2025-04-07', false, 'через 7д'],
  [undefined, false, 'по плану'],
])(
  'without a plan, the report after that of %s is open: %s',
  (last, weeklyCheckinOpen, weeklyReportBadge) => {
    expect(standing(null, last)).toMatchObject({
      weeklyCheckinOpen,
      weeklyReportBadge,
      weeklyCheckinTarget: { kind: 'fallback', weekIndex: 5 },
    });
  },
);

test("today's report without photos is no photo run", () => {
  const latest = { day: '2025-04-07', weight_kg: 80 };
  expect(standing(null, undefined, { latest }).todayPhotoRun).toBeNull();
  const run = { ...latest, run_id: 'run_1' };
  expect(standing(null, undefined, { latest: run }).todayPhotoRun).toMatchObject(run);
});

// One field that can't be used makes the whole result null, not just the waist, hence the optional
// access below.
test.each([
  ['87,5', 87.5],
  ['87,,5', undefined],
  ['0', undefined],
])('a waist typed as "%s" is reported as %s', (waist_cm, reported) => {
  const others = { weight_kg: '82', neck_cm: '39', hip_cm: '100', chest_cm: '104', biceps_cm: '36' };
  expect(parseMeasurements({ ...others, waist_cm })?.waist_cm).toBe(reported);
});
