/*
 * Runs each record reader on an incomplete answer and then once more on its own result. The first
 * pass shows that gaps become null, false, empty texts or empty lists, and that real zeros
 * survive. The second matters because the same readers take both the service's answers and the
 * copies kept on the phone.
 */
import { readLatestMeasurement, readProgressSeries } from './bodySeries';
import { readDailyCheckinContext, readWeekTransition } from './planMeta';
import { readProgressCheckin } from './progressCheckin';
import { readStrengthProgress } from './strengthProgress';
import { readWeeklyDecision } from './weeklyDecision';
import { readDossiers, readHistoryWeeks } from './weeklyHistory';

/**
 * A real calendar day, so that the day readers accept it; a case below uses 2025-02-30 to show one
 * turned down.
 */
const day = '2025-03-03';
/**
 * Spread with one figure changed, it shows that the given figure is kept and the other three stay
 * unknown.
 */
const unknownMacros = { kcal: null, protein: null, fat: null, carbs: null };

// Each row holds a name, a reader, its input and the fields to look for. The readers differ in
// what they accept, and `never` as the parameter lets them all share one table. In the first row
// the text `junk` is dropped, `yes` does not count as true and 0 kcal stays 0. In the strength row
// the change is 95 - 100 = -5, taken from the first test and not from the best one.
test.each<[string, (value: never) => unknown, unknown, object]>([
  [
    'a week that the service knows little of',
    readHistoryWeeks,
    ['junk', { week_key: day, is_current: 'yes', macros: { actual: { kcal: 0 } }, days: [{ steps: null }] }],
    [
      {
        week_key: day,
        is_current: false,
        measurements: { current: { weight_kg: null }, delta_from_plan_start: null },
        macros: { confirmed_days: 0, actual: { ...unknownMacros, kcal: 0 }, target: unknownMacros },
        days: [{ steps: null, has_daily_checkin: false }],
        strategy: null,
      },
    ],
  ],
  [
    'an applied decision that names only the new targets',
    readDossiers,
    [{ source_week_key: day, nutrition_change: { after: { kcal: 2100 } } }],
    [{ headline: '', nutrition_change: { before: null, after: { ...unknownMacros, kcal: 2100 } } }],
  ],
  [
    'a body response with a factor that has no name',
    readWeeklyDecision,
    { body_response_index: { percent: 0, factor_cards: [{ id: 'body', label: ' Тело ' }, { id: 'sleep' }] } },
    {
      progress_strategy_explanation: null,
      body_response_index: {
        percent: 0,
        confidence_percent: null,
        factor_cards: [{ label: 'Тело', score: null }],
      },
    },
  ],
  [
    'a series with a gap',
    readProgressSeries,
    {
      waist_cm: [
        { date: day, value: 90 },
        { date: day, value: null },
      ],
    },
    { weight_kg: [], waist_cm: [{ date: day, value: 90 }], bodyfat_final: [] },
  ],
  [
    'a photo run',
    readLatestMeasurement,
    { day, weight_kg: '81,5' },
    { weight_kg: 81.5, waist_cm: null, run_id: '' },
  ],
  [
    'an evening without an answer on sleep',
    readProgressCheckin,
    { date: day, type: 'Daily', mood_1_5: 4, sleep_1_5: null },
    { kind: 'daily', mood_1_5: 4, sleep_1_5: null, steps: null, notes: '' },
  ],
  [
    'two strength tests',
    readStrengthProgress,
    { points: [100, 110, 95].map((value) => ({ date: day, value })) },
    { count: 3, baselineE1rm: 100, bestE1rm: 110, latestE1rm: 95, deltaE1rm: -5 },
  ],
  [
    'today as the plan sees it',
    readDailyCheckinContext,
    { ymd: '2025-02-30', version: 2, walking: { target_steps: 0 } },
    { ymd: null, version: 2, walking: { target_steps: 0 }, has_planned_training: false },
  ],
  [
    'a missed week that is named by its last day only',
    readWeekTransition,
    { missed_weekly_checkin: true, weekly_debt: { week_index: 0, date_ymd: day } },
    { needs_weekly_checkin: false, weekly_debt: { kind: '', week_index: 0, week_end_ymd: day } },
  ],
])(
  '%s reads with every field in place, from the service as from the phone',
  (_name, read, value, expected) => {
    const record = read(value as never);
    // Looks only at the listed fields, so a row can keep to what it is about.
    expect(record).toMatchObject(expected);
    // Goes through JSON as a stored copy would, and here every field must match. A reader that
    // wrote a field under a name it doesn't read back would lose the value at this point: `type`
    // comes out as `kind`, and `date_ymd` as `week_end_ymd`, and both must be found again.
    expect(read(JSON.parse(JSON.stringify(record)) as never)).toEqual(record);
  },
);
