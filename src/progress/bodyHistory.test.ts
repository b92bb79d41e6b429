import type { JsonRecord } from '@/lib/read';
import {
  type BodyRecords,
  buildMeasurementRows,
  buildProgressSeries,
  latestMeasurement,
  suspiciousWeeklyWeight,
} from './bodyHistory';
import { readPhotoRun } from './records/photoRun';

const START = '2025-03-03';
const DAY = '2025-03-09';

const run = (fields: JsonRecord) => readPhotoRun({ day: DAY, run_id: 'r1', ...fields });

const records = (changes: Partial<BodyRecords>): BodyRecords => ({
  weekly: [],
  runs: [],
  baseline: { date: START, weight_kg: 80, waist_cm: 90, neck_cm: 39 },
  profileWeightKg: 80,
  heightCm: 180,
  ...changes,
});

test.each([
  ['exactly 15 % from the profile’s is believed', 92, false],
  ['further away is not', 93, true],
  ['further below is not either', 67, true],
  ['that is unknown is no fault', null, false],
])('a weight %s', (_rule, weightKg, suspicious) => {
  const build = { profileWeightKg: 80, heightCm: 180 };
  expect(suspiciousWeeklyWeight(weightKg, build, 80)).toBe(suspicious);
});

test('without a profile weight, an underweight is doubted only with a waist of half the height', () => {
  const build = { profileWeightKg: null, heightCm: 180 };
  expect([89, 90, 95].map((waistCm) => suspiciousWeeklyWeight(55, build, waistCm))).toEqual([
    false,
    true,
    true,
  ]);
});

describe('a day', () => {
  test('has the report’s figures over those of an unrelated photo run, an erased one included', () => {
    const rows = buildMeasurementRows(
      records({
        runs: [run({ weight_kg: 79, waist_cm: 88, neck_cm: 38 })],
        weekly: [{ date: DAY, weight_kg: 78.5, waist_cm: null }],
      }),
    );
    expect(rows[1]).toMatchObject({ date: DAY, weight_kg: 78.5, waist_cm: null, neck_cm: 38 });
  });

  test('that began the plan is replaced by its photo run, and only completed by its report', () => {
    const [byRun] = buildMeasurementRows(records({ runs: [run({ day: START, weight_kg: 79 })] }));
    const [byReport] = buildMeasurementRows(records({ weekly: [{ date: START, weight_kg: 79 }] }));
    expect(byRun).toMatchObject({ weight_kg: 79, neck_cm: null });
    expect(byReport).toMatchObject({ weight_kg: 79, neck_cm: 39 });
  });
});

test('a report’s own photo run gives the body fat and nothing else', () => {
  const series = buildProgressSeries(
    records({
      runs: [run({ waist_cm: 70, analysis: { bodyfat_final: 18.5 } })],
      weekly: [{ date: DAY, weight_kg: 93, waist_cm: 88, photo_date: DAY, photo_run_id: 'r1' }],
    }),
  );
  expect(series).toEqual({
    // 93 kg can't be true beside the profile's 80.
    weight_kg: [{ date: START, value: 80 }],
    waist_cm: [
      { date: START, value: 90 },
      { date: DAY, value: 88 },
    ],
    bodyfat_final: [{ date: DAY, value: 18.5 }],
  });
});

test('after a great loss every weigh-in still has its point, and only a slip of the finger has none', () => {
  const weightsKg = [98, 95, 92, 38, 89, 86, 84];
  const weekly = weightsKg.map((weight_kg, at) => ({ date: `2025-04-${10 + at}`, weight_kg }));
  const baseline = { date: START, weight_kg: 100 };
  const { weight_kg: points } = buildProgressSeries(records({ weekly, baseline, profileWeightKg: 84 }));
  expect(points.map(({ value }) => value)).toEqual([100, 98, 95, 92, 89, 86, 84]);
});

test('nothing before the plan’s start is shown, and a doubted estimate makes no point', () => {
  const features = { tabular_features: { features_used: { BMI: 17.9, waist_to_height: 0.52 } } };
  const { weight_kg, bodyfat_final } = buildProgressSeries(
    records({
      runs: [
        run({ day: '2025-03-12', analysis: { bodyfat_tabular: 20 } }),
        run({ day: '2025-03-10', bodyfat_final: 21, info: features }),
        run({ analysis: { bodyfat_final: 19 } }),
        run({ analysis: { bodyfat_final: 9, quality_guard: { flags: ['implausible_weight_body_ratio'] } } }),
      ],
      weekly: [{ date: '2025-02-23', weight_kg: 81 }],
    }),
  );
  expect(weight_kg).toEqual([{ date: START, value: 80 }]);
  expect(bodyfat_final).toEqual([{ date: '2025-03-12', value: 20 }]);
});

test('the newest measurement is the later of a day’s runs, with the report’s figures where it has none', () => {
  const weekly = [{ date: DAY, weight_kg: 78, waist_cm: 88 }];
  const runs = [
    run({ run_id: 'old', day: START }),
    run({ run_id: 'first' }),
    run({ run_id: 'second', info: { weight: 79 } }),
  ];
  expect(latestMeasurement({ runs, weekly })).toMatchObject({
    run_id: 'second',
    weight_kg: 79,
    waist_cm: 88,
  });
  expect(latestMeasurement({ runs: [], weekly })).toMatchObject({ run_id: '', day: DAY, weight_kg: 78 });
  expect(latestMeasurement({ runs: [], weekly: [] })).toBeNull();
});
