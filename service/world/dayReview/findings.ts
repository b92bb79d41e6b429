/*
 * Turns a reviewed day into short findings, each with a tone that says whether it helped or got in
 * the way. One small function per subject reads the answers or the evidence and returns a finding,
 * or null where there is nothing to say. `findingsOf` runs them in a fixed order and drops the
 * nulls. `isTrouble` and `isHelp` split the result by tone, and `troublesFirst` reorders it for
 * places that show only the first few.
 */
import { formatGrouped } from '@/lib/numbers';
import type { ReviewedDay } from './reviews';

/** "hot" and "warn" got in the way of the day, "good" carried it; "personal" is the member's own. */
export type Tone = 'hot' | 'good' | 'warn' | 'personal';

export interface Finding {
  /**
   * One finding per id at most comes out of `findingsOf`, so the id can serve as a key within a
   * day.
   */
  id: 'sleep' | 'meals' | 'sweets' | 'training' | 'steps' | 'hunger';
  source: 'nutrition' | 'movement' | 'training' | 'answers';
  label: string;
  tone: Tone;
  title: string;
  body: string;
}

/**
 * With a goal of 8000 steps, 5600 and more is "warn" and anything less is "hot".
 */
const ENOUGH_OF_STEP_GOAL = 0.7;

/**
 * Marks 1 and 2 are "hot", 3 is "warn", 4 and 5 are "good". There is a finding in any case, as
 * there is for meals and hunger.
 */
function sleep({ answers: { sleep_1_5: mark } }: ReviewedDay): Finding {
  const [tone, title] =
    mark <= 2
      ? (['hot', 'Сон не восстановил'] as const)
      : mark === 3
        ? (['warn', 'Сон средний'] as const)
        : (['good', 'Сон восстановил'] as const);
  return { id: 'sleep', source: 'answers', label: 'сон', tone, title, body: `Оценка сна: ${mark} из 5.` };
}

function meals({ evidence: { nutrition }, missingMeals }: ReviewedDay): Finding {
  const about = { id: 'meals', source: 'nutrition', label: 'еда' } as const;
  const { kcal, protein } = nutrition.macros;
  const eaten = `${formatGrouped(kcal)} ккал, белка ${formatGrouped(protein)} г`;
  // Tested before the missing meals: with an empty log a list of gaps and a sum of 0 kcal would
  // say less than that nothing is known.
  if (nutrition.confirmed_meals_count === 0) {
    return { ...about, tone: 'warn', title: 'Еда не отмечена', body: 'О питании этого дня судить нельзя.' };
  }
  if (missingMeals.length > 0) {
    const missing = missingMeals.join(', ').toLowerCase();
    return {
      ...about,
      tone: 'warn',
      title: 'Есть пропуски в еде',
      body: `Не отмечено: ${missing}. Видно ${eaten}.`,
    };
  }
  return { ...about, tone: 'good', title: 'Еда отмечена полностью', body: `За день ${eaten}.` };
}

function sweets({ evidence: { nutrition } }: ReviewedDay): Finding | null {
  // `day_food_response` is undefined when nothing was eaten, hence the optional access below. It
  // affects just the title, not whether there is a finding.
  const { fast_carb_examples: names, day_food_response: response } = nutrition;
  if (names.length === 0) return null;
  const title = response?.late_fast_carb ? 'Сладкое вечером' : 'Сладкое за день';
  return {
    id: 'sweets',
    source: 'nutrition',
    label: 'сладкое',
    tone: 'hot',
    title,
    body: `${names.join(', ')}.`,
  };
}

function training({ evidence: { training: done } }: ReviewedDay): Finding | null {
  const about = { id: 'training', source: 'training', label: 'тренировка' } as const;
  // Checked before the plan, so a completed session counts even on a day without a planned one.
  if (done.completed) {
    return { ...about, tone: 'good', title: 'Тренировка сделана', body: 'Занятие дня отмечено.' };
  }
  // A rest day without training is no failing and yields no finding.
  if (!done.planned) return null;
  return { ...about, tone: 'warn', title: 'Тренировка не отмечена', body: 'В плане на этот день она была.' };
}

function steps({ evidence: { movement } }: ReviewedDay): Finding | null {
  const { steps: walked, target_steps: target } = movement;
  // A target of 0 is treated like a missing one, but 0 steps walked is an answer and is judged.
  // Testing `!walked` would lose it.
  if (walked === undefined || !target) return null;
  const [tone, title] =
    walked >= target
      ? (['good', 'Цель по шагам пройдена'] as const)
      : walked >= target * ENOUGH_OF_STEP_GOAL
        ? (['warn', 'До цели по шагам немного не хватило'] as const)
        : (['hot', 'Шагов мало'] as const);
  const body = `${formatGrouped(walked)} при цели ${formatGrouped(target)}.`;
  return { id: 'steps', source: 'movement', label: 'шаги', tone, title, body };
}

/**
 * The scale runs opposite to that of sleep: 4 and 5 are "hot", 3 is "warn", 1 and 2 are "good".
 */
function hunger({ answers: { hunger_1_5: mark } }: ReviewedDay): Finding {
  const [tone, title] =
    mark >= 4
      ? (['hot', 'Голод влиял на выбор еды'] as const)
      : mark === 3
        ? (['warn', 'Голод был заметен'] as const)
        : (['good', 'Голод не мешал'] as const);
  return {
    id: 'hunger',
    source: 'answers',
    label: 'голод',
    tone,
    title,
    body: `Оценка голода: ${mark} из 5.`,
  };
}

/** What can be said of a day, in the order in which a day goes. */
export function findingsOf(day: ReviewedDay): Finding[] {
  // `flatMap` unpacks the empty array put in place of null. Since sleep, meals and hunger always
  // report, the list has three to six entries, and `blocksOf` can count on the first two.
  return [sleep, meals, sweets, training, steps, hunger].flatMap((find) => find(day) ?? []);
}

export const isTrouble = ({ tone }: Finding) => tone === 'hot' || tone === 'warn';
/**
 * Defined as the opposite of trouble, so a "personal" finding would fall on this side and none is
 * lost in `troublesFirst`.
 */
export const isHelp = (finding: Finding) => !isTrouble(finding);

/** What got in the way comes before what helped. */
export const troublesFirst = (findings: Finding[]) => [
  ...findings.filter(isTrouble),
  ...findings.filter(isHelp),
];
