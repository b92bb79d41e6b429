/*
 * Covers the strength figures from single sets up to the card's texts: the best estimate of a
 * check-in, the progress across tests, the next planned test and the tile. The small builders at
 * the top fill in the fields that a case doesn't care about, so each case shows only what decides
 * its outcome. The tile cases pass raw goals through normalizeStrengthGoal, and so depend on its
 * defaults as well.
 */
import type { LocalDay } from '@/lib/localDay';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { normalizeStrengthGoal } from '@/lib/strength/strengthGoal';
import { buildStrengthProgress, nextPlannedStrengthTestYmd, strengthBestSetE1rm } from './strengthTests';
import { strengthTile } from './strengthTile';

const TODAY = '2025-03-03' as LocalDay;

/**
 * Only the actual figures differ between cases; the planned ones stay null because the estimate
 * doesn't read them.
 */
const set = (load: number | null, reps: number | null, extra: number | null = null) => ({
  set_number: 1,
  planned_weight_kg: null,
  planned_extra_weight_kg: null,
  planned_reps: null,
  actual_weight_kg: load,
  actual_extra_weight_kg: extra,
  actual_reps: reps,
});

/**
 * With 30 repetitions the estimate is load × (1 + 30 / 30), exactly twice the load, which keeps
 * the expected differences easy to work out.
 */
const checkin = (day: string, load: number, changes: Partial<StrengthCheckin> = {}): StrengthCheckin => ({
  day_ymd: day,
  week_index: 0,
  day_index: 0,
  exercise_id: 'bench_barbell',
  exercise_title: 'Жим лёжа',
  day_type: 'test',
  day_type_label: null,
  body_weight_kg: null,
  done: true,
  reserve_reps: null,
  note: null,
  sets: [set(load, 30)],
  ...changes,
});

// 100 kg for 5 gives about 116.7, while 80 + 20 kg for 6 gives 100 × 1.2 = 120 and wins. The last
// two sets lack repetitions or a load, so alone they give null.
test('the best set counts, with its extra weight; one without load or repetitions does not', () => {
  const sets = [set(100, 5), set(80, 6, 20), set(200, 0), set(null, 12)];
  expect(strengthBestSetE1rm({ sets })).toBeCloseTo(120);
  expect(strengthBestSetE1rm({ sets: sets.slice(2) })).toBeNull();
});

// Only the bench tests of 2025-03-03 and 2025-03-18 remain, with estimates of 100 and 104, hence a
// delta of 4. Done as null still counts, since only false means missed, and the spaces and capital
// in ' Assessment ' don't matter. The squat is a valid test, but of another exercise than the
// newest one.
test('progress follows the exercise of the newest test; trainings and missed tests are left out', () => {
  const progress = buildStrengthProgress([
    checkin('2025-03-20', 55, { day_type: 'training' }),
    checkin('2025-03-18', 52, { day_type: ' Assessment ' }),
    checkin('2025-03-17', 90, { done: false }),
    checkin('2025-03-10', 140, { exercise_id: 'squat' }),
    checkin('2025-03-03', 50, { done: null }),
  ]);
  expect(progress).toMatchObject({
    exerciseTitle: 'Жим лёжа',
    count: 2,
    deltaE1rm: 4,
    latestDate: '2025-03-18',
  });
  expect(buildStrengthProgress([])).toBeNull();
});

// The day before TODAY, the work day and the disabled test all drop out. Of the two left,
// 2025-03-06 comes later in the list but earlier in time.
test('the next test is the nearest one from today on', () => {
  const day = (ymd: string, day_type: string, enabled = true) => ({
    ymd,
    workout: { strength_focus: { enabled, day_type } },
  });
  const week_plan = [
    day('2025-03-02', 'test'),
    day('2025-03-08', 'test'),
    day('2025-03-04', 'work'),
    day('2025-03-05', 'assessment', false),
    day('2025-03-06', 'Assessment'),
  ];
  expect(nextPlannedStrengthTestYmd({ week_plan }, TODAY)).toBe('2025-03-06');
  expect(nextPlannedStrengthTestYmd({ week_plan: [] }, TODAY)).toBeNull();
});

/**
 * Nests the policy at the path where the tile looks for it.
 */
const policy = (test_policy: object) => ({ resolved_state: { strategy: { test_policy } } });

// Each row gives the goal, the planned test day and the three texts: value, detail, hint. The rows
// also fix the precedence: an arranged check beats a verified result, which in turn beats a
// planned test. In the last row 4 - 1.5 = 2.5 sessions are left, rounded up to 3.
test.each([
  ['no goal', null, null, ['—', 'Силовая цель не включена', 'Открыть силовой блок']],
  ['a planned test', {}, '2025-03-07', ['07.03', 'Следующий силовой чек-ин', 'Силовая цель · открыть']],
  [
    'an arranged level check, whatever has been verified',
    {
      verified_reps: 15,
      active_assessment: {
        assessment_id: 'a',
        exercise_id: 'pullup',
        exercise_title: 'Подтягивания',
        scheduled_ymd: '2025-03-08',
      },
    },
    '2025-03-07',
    ['08.03', 'Следующий силовой чек-ин', 'Подтягивания · открыть'],
  ],
  [
    'a test that is due',
    policy({ due: true }),
    null,
    ['эта неделя', 'Следующий силовой чек-ин', 'Силовая цель · открыть'],
  ],
  [
    'a verified result, which hides the planned test',
    { verified_extra_weight_kg: 12.5, verified_reps: 8, verified_checkin_day_ymd: '2025-03-01' },
    '2025-03-07',
    ['+12.5 кг × 8', 'Силовая цель', 'Проверка 01.03 · открыть'],
  ],
  ['a load without repetitions', { verified_weight_kg: 60 }, null, ['60.0 кг', 'Силовая цель', 'открыть']],
  ['repetitions alone', { verified_reps: 15 }, null, ['15 повт.', 'Силовая цель', 'открыть']],
  [
    'sessions left until the test',
    { enabled: true, ...policy({ target_interval_sessions: 4, sessions_since_test: 1.5 }) },
    null,
    ['3 зан.', 'До следующей проверки', 'Открыть силовой блок'],
  ],
])('the card of %s', (_case, goal, testDay, texts) => {
  // A null goal is passed on as null rather than normalized, so the first row tests the card with
  // no goal at all.
  const tile = strengthTile({
    strengthGoal: goal && normalizeStrengthGoal(goal),
    nextStrengthTestYmd: testDay as LocalDay | null,
  });
  expect([tile.strengthValue, tile.strengthDetail, tile.strengthHint]).toEqual(texts);
});
