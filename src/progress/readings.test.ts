/*
 * Checks what the progress tab says about a member's figures, from the goal's mode to the overview
 * and the body response. Most inputs pass through the real record readers first, so the tests also
 * cover how missing fields arrive at the functions that word them. Expected texts and colours are
 * spelled out in full, so a changed threshold, rounding or label fails here.
 */
import type { JsonRecord } from '@/lib/read';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { bodyResponseCard } from './bodyResponse';
import { buildProgressTrendsFromCheckins } from './checkinTrends';
import { metricSignal } from './metricSignal';
import { overviewFigures, seriesDelta } from './overviewFigures';
import { inferMode } from './planGoal';
import { readLatestMeasurement, readProgressSeries } from './records/bodySeries';
import { readProgressCheckin } from './records/progressCheckin';
import { readWeeklyDecision } from './records/weeklyDecision';
import { readHistoryWeeks } from './records/weeklyHistory';

/**
 * Colours come from the theme by name, so a new shade doesn't break the tests but a swapped
 * meaning does.
 */
const { steel, green, red, amber, blue } = vmPremiumTheme.colors;

/**
 * Lets a test name only the fields it is about; the reader fills in the rest as it would for a
 * sparse answer.
 */
const week = (fields: JsonRecord) => readHistoryWeeks([fields])[0] ?? null;

// The last goal matches none of the patterns and so falls back to `maintain`.
test.each([
  ['Похудение', 'cut'],
  ['Набор массы', 'gain'],
  ['Рекомпозиция тела', 'recomp'],
  ['Поддержание', 'maintain'],
])('the goal %p means the mode %p', (goal, mode) => expect(inferMode(goal)).toBe(mode));

// The first two rows hold the edge for weight: 0.3 down still reads as level, 0.4 down is a
// change. The same -0.4 is good in a cut and a warning in a gain, so the mode has to be weighed
// along with the sign. An unknown change reads like no change.
test.each([
  ['weight', 'cut', -0.3, 'ровно', steel],
  ['weight', 'cut', -0.4, 'снижение', green],
  ['weight', 'gain', -0.4, 'проверь питание', amber],
  ['weight', 'recomp', 0.4, 'мышцы/вода', blue],
  ['weight', 'maintain', 0.8, 'стабильно', green],
  ['weight', 'maintain', -1, 'следим', amber],
  ['waist', 'gain', -0.3, 'лучше', green],
  ['bodyfat', 'cut', 0.2, 'контроль', red],
  ['strength', 'cut', -2, 'просадка', red],
  ['strength', 'cut', null, 'ровно', steel],
] as const)('a change of %s in the mode %s by %p reads %p', (metric, mode, delta, label, color) => {
  expect(metricSignal(metric, mode, delta)).toEqual({ color, label });
});

test('a waist that has lost exactly 0.3 cm counts as better', () => {
  // In floating point 89.7 - 90 is about -0.2999999999999972, a little short of 0.3. The pair goes
  // through `seriesDelta` because a bare comparison of that difference with 0.3 would miss the
  // improvement.
  const [from, to] = [90, 89.7].map((value) => ({ date: '2025-03-03', value }));
  expect(metricSignal('waist', 'cut', seriesDelta([from!, to!])).label).toBe('лучше');
});

test('the trends are those of the last eight evenings; weekly reports and open answers don’t count', () => {
  const measured = { weight_kg: 80, waist_cm: 90, neck_cm: 39, hip_cm: 99 };
  // The first entry has no kind and the second is weekly, so their low moods must not count. Eight
  // evenings follow: one without a mood and seven with 4. The ninth evening, with mood 1, is
  // beyond the limit.
  const checkins = [
    { ...measured, mood_1_5: 1 },
    { kind: 'weekly', mood_1_5: 1 },
    { kind: 'daily', notes: 'Поздний ужин', ...measured },
    ...Array.from({ length: 7 }, () => ({ kind: 'daily', mood_1_5: 4 })),
    { kind: 'daily', mood_1_5: 1 },
  ].map(readProgressCheckin);
  // The average is 28 / 7 = 4. Counting the missing mood as 0 would give 3.5, and letting the
  // ninth evening in as well would lower it too. The evening without a mood is still the last one.
  expect(buildProgressTrendsFromCheckins(checkins)).toMatchObject({
    avg: { mood_1_5: 4, steps: null },
    last: { notes: 'Поздний ужин' },
  });
});

describe('the overview', () => {
  // The weight falls by 1.26 kg between the two points, which is shown as -1.3.
  const series = readProgressSeries({
    weight_kg: [
      { date: '2025-03-03', value: 84 },
      { date: '2025-03-10', value: 82.74 },
    ],
  });
  // It has a waist but no weight, so the tests can tell which source a figure came from.
  const latest = readLatestMeasurement({ day: '2025-03-10', waist_cm: 90 });

  // The last column is how many weight points remain. The week that ends on 2025-03-09 leaves out
  // the point of 2025-03-10 and keeps one. Its change of 0.02 rounds to zero and is shown without
  // a sign. The third week has no end, so both points stay.
  test.each([
    [
      'the current week without figures of its own shows the newest',
      { is_current: true, end_ymd: '2025-03-16' },
      { period: 'Текущая неделя', weight: '82.7 кг', waist: '90 см', weightDelta: '-1.3 кг · от старта' },
      2,
    ],
    [
      'an earlier week shows nothing that came after it',
      {
        week_key: 'w1',
        end_ymd: '2025-03-09',
        measurements: { current: { weight_kg: 84 }, deltas: { weight_kg: 0.02 } },
      },
      { period: 'Неделя w1', weight: '84.0 кг', waist: '— см', weightDelta: '0 кг · к прошлому замеру' },
      1,
    ],
    [
      'the change since the plan began is preferred',
      { label: '2', measurements: { delta_from_plan_start: { weight_kg: -2 }, deltas: { weight_kg: -1 } } },
      {
        period: 'Неделя 2',
        weightDelta: '-2.0 кг · от старта',
        waistDelta: 'нет тренда · к прошлому замеру',
      },
      2,
    ],
  ])('%s', (_rule, fields, expected, points) => {
    const figures = overviewFigures({ series, latest, selectedWeek: week(fields) });
    expect(figures).toMatchObject(expected);
    expect(figures.weightPoints).toHaveLength(points);
  });

  test('without any week it still tells how the whole series went', () => {
    // The period is the newest day. The weight stays a dash although the series has one, while the
    // change is still taken from the first point to the last.
    expect(overviewFigures({ series, latest, selectedWeek: null })).toMatchObject({
      period: '2025-03-10',
      weight: '— кг',
      weightDelta: '-1.3 кг · от старта',
    });
  });
});

describe('the body response', () => {
  // Seven cards go in, and the first has an empty label. The reader drops it, which leaves six.
  const index = {
    percent: 71.6,
    confidence_percent: 80,
    progress_verdict: { body: 'Тело отвечает.' },
    data_quality: { overall_level: 'HIGH', overall_score: 72.4 },
    factor_cards: Array.from({ length: 7 }, (_, at) => ({ label: at ? `Фактор ${at}` : '' })),
  };
  // With no index from the plan, the card has only the weekly decision to draw on.
  const facts = {
    weeklyDecision: readWeeklyDecision({ body_response_index: index }),
    bodyResponseIndex: null,
  };

  test('of the current week is put into words', () => {
    const card = bodyResponseCard({ ...facts, selectedWeek: week({ is_current: true }) });
    expect(card).toMatchObject({
      isAvailable: true,
      responseTitle: 'Индекс отклика тела',
      responsePercent: '72%',
      body: 'Тело отвечает.',
      confidence: '80% фактов',
      dataQuality: 'качество фактов высокое 72%',
    });
    // Five of the six labelled factors are shown, so the sixth must be cut off.
    expect(card.factors.map(({ label }) => label)).toEqual([1, 2, 3, 4, 5].map((at) => `Фактор ${at}`));
  });

  test('says nothing of a past week', () => {
    // The facts still hold a full index. Only the week differs, so the missing percentage is due
    // to the week alone.
    const card = bodyResponseCard({ ...facts, selectedWeek: week({}) });
    expect(card).toMatchObject({
      isAvailable: false,
      responsePercent: '',
      responseTitle: 'Индекс отклика тела',
    });
  });
});
