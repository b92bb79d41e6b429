/*
 * Measures one reviewed day against a list of earlier ones, by closeness and by deviation.
 * `similarDays` scores closeness from the evening marks alone. `differences` compares marks, steps
 * and calories with averages of the earlier days and yields tone, title and body. Both expect the
 * caller to pass the earlier days without the day itself, as no date is checked here.
 */
import { formatGrouped, formatNumber } from '@/lib/numbers';
import type { Finding, Tone } from './findings';
import type { ReviewedDay } from './reviews';

/** The evening scales. On that of hunger a low mark is the good one. */
export const SCALES = {
  sleep_1_5: 'Сон',
  mood_1_5: 'Настроение',
  energy_1_5: 'Энергия',
  hunger_1_5: 'Голод',
  nutrition_logged_1_5: 'Учёт питания',
  day_control_1_5: 'Контроль дня',
};

type Scale = keyof typeof SCALES;
export const SCALE_KEYS = Object.keys(SCALES) as Scale[];

/**
 * Marks run from 1 to 5, so two days can be at most 4 apart on a scale: 4 × 6 = 24 points. A scale
 * added to `SCALES` raises this by itself.
 */
const MOST_DIFFERENCE = 4 * SCALE_KEYS.length;
const SIMILAR_FROM_PERCENT = 80;
/** Fewer days have no "usual". */
const DAYS_FOR_AVERAGE = 3;
const NOTICEABLE_MARKS = 0.8;
const NOTICEABLE_STEPS = 1500;
const NOTICEABLE_KCAL = 150;

/**
 * An empty list gives 0 / 0, which is NaN. `differences` relies on that for steps or calories
 * without any history.
 */
export function average(values: number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}

export const averageMark = (days: ReviewedDay[], scale: Scale) =>
  average(days.map(({ answers }) => answers[scale]));
export const kcalOf = ({ evidence }: ReviewedDay) => evidence.nutrition.macros.kcal;
/**
 * Days without a step count drop out instead of counting as zero; a stated 0 stays in.
 */
export const stepsIn = (days: ReviewedDay[]) => days.flatMap(({ answers }) => answers.steps ?? []);

/** Earlier days with nearly the same answers, the most similar first. */
export function similarDays(day: ReviewedDay, earlier: ReviewedDay[]) {
  // A day left in `earlier` by mistake would match itself at 100 percent.
  return earlier
    .map((other) => {
      const apart = (scale: Scale) => Math.abs(day.answers[scale] - other.answers[scale]);
      const difference = SCALE_KEYS.reduce((sum, scale) => sum + apart(scale), 0);
      const equal = SCALE_KEYS.filter((scale) => apart(scale) === 0).map((scale) =>
        SCALES[scale].toLowerCase(),
      );
      // Four points apart give 100 × (1 - 4 / 24), rounded to 83, and pass; five give 79 and fall
      // below the limit.
      return { other, equal, percent: Math.round(100 * (1 - difference / MOST_DIFFERENCE)) };
    })
    .filter(({ percent, equal }) => percent >= SIMILAR_FROM_PERCENT && equal.length > 0)
    .sort((a, b) => b.percent - a.percent)
    .slice(0, 3);
}

/** In what the day differs from the member's usual one. */
export function differences(
  day: ReviewedDay,
  earlier: ReviewedDay[],
): Pick<Finding, 'tone' | 'title' | 'body'>[] {
  if (earlier.length < DAYS_FOR_AVERAGE) return [];
  const marks = SCALE_KEYS.map((scale) => ({
    name: SCALES[scale],
    value: day.answers[scale],
    usual: averageMark(earlier, scale),
    noticeable: NOTICEABLE_MARKS,
    isBetterLow: scale === 'hunger_1_5',
    format: (value: number) => `${formatNumber(value)} из 5`,
  }));
  // Missing steps and a calorie sum of 0 become NaN, so a day without food records isn't reported
  // as one of low calories.
  const amounts = [
    {
      name: 'Шаги',
      value: day.answers.steps ?? NaN,
      usual: average(stepsIn(earlier)),
      noticeable: NOTICEABLE_STEPS,
      isBetterLow: false,
      format: formatGrouped,
    },
    {
      name: 'Калории',
      value: kcalOf(day) || NaN,
      usual: average(earlier.map(kcalOf).filter(Boolean)),
      noticeable: NOTICEABLE_KCAL,
      isBetterLow: null,
      format: formatGrouped,
    },
  ];
  return [...marks, ...amounts].flatMap(({ name, value, usual, noticeable, isBetterLow, format }) => {
    // NaN on either side makes the change NaN. The negated `>=` below then holds and drops the
    // entry, whereas a plain `<` would let it through.
    const change = value - usual;
    // Also leaves out what is unknown today, or was always.
    if (!(Math.abs(change) >= noticeable)) return [];
    // Hunger at 2 against a usual 3.5 changes by -1.5: true === true, so "good". Energy with the
    // same drop gives true === false, so "warn". Null marks an amount with no better direction.
    const tone: Tone = isBetterLow === null ? 'personal' : change < 0 === isBetterLow ? 'good' : 'warn';
    return {
      tone,
      title: `${name}: ${change > 0 ? 'выше' : 'ниже'} обычного`,
      body: `${format(value)}, в среднем ${format(usual)}.`,
    };
  });
}
