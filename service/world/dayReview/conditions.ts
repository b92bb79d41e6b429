/*
 * Looks for conditions that go together with a higher or lower evening mark. Each entry of
 * `CONDITIONS` pairs a test on a day with the one scale it is judged by and with the texts to
 * show. `contrastsIn` splits the days by that test, averages the scale on both sides and keeps the
 * differences that are large enough. The result shows that things occur together, not that one
 * causes the other.
 */
import { formatNumber } from '@/lib/numbers';
import { averageMark, SCALES } from './comparison';
import type { Finding, Tone } from './findings';
import type { ReviewedDay } from './reviews';

type Outcome = 'hunger_1_5' | 'energy_1_5';

/**
 * The `Record` type makes the compiler demand a question as soon as another scale joins `Outcome`.
 */
export const QUESTIONS: Record<Outcome, string> = {
  hunger_1_5: 'Насколько голод влиял сегодня на выбор еды?',
  energy_1_5: 'Хватило ли сегодня сил на обычные дела?',
};

/** Something that holds on some days, and the mark that may move with it. */
interface Condition {
  /**
   * Taken from the ids of findings, so a condition can be matched with a finding about the same
   * subject.
   */
  id: Finding['id'];
  title: string;
  /** As it ends a sentence about such days. */
  when: string;
  trigger: string;
  /**
   * Handed to `filter` as a bare function in `contrastsIn`, so an implementation can't rely on
   * `this`.
   */
  holds(day: ReviewedDay): boolean;
  scale: Outcome;
  archetype: string;
  leverage: string;
  experiment: { title: string; hypothesis: string; success_metric: string; checklist: string[] };
}

const CONDITIONS: Condition[] = [
  {
    id: 'sleep',
    title: 'Короткий сон',
    when: 'сна не хватило',
    trigger: 'Сон 1–2 из 5',
    // The same limit of 2 makes the sleep finding "hot" and the day kind `short_sleep`. Changing
    // it here alone would let the three disagree about one day.
    holds: ({ answers }) => answers.sleep_1_5 <= 2,
    scale: 'hunger_1_5',
    archetype: 'День держится на сне',
    leverage: 'Лечь вовремя важнее, чем терпеть голод вечером.',
    experiment: {
      title: 'Три ранние ночи',
      hypothesis: 'Если выспаться, голод вечером станет слабее.',
      success_metric: 'Голод не выше 3 из 5 после каждой из трёх ночей.',
      checklist: ['Выбери три вечера', 'Ляг на час раньше', 'Отметь голод вечером следующего дня'],
    },
  },
  {
    id: 'meals',
    title: 'Пропуск в еде',
    when: 'пропущен приём пищи',
    trigger: 'Приём пищи не отмечен',
    holds: ({ missingMeals }) => missingMeals.length > 0,
    scale: 'hunger_1_5',
    archetype: 'День держится на регулярной еде',
    leverage: 'Еда с собой выручает в занятые дни.',
    experiment: {
      title: 'Неделя без пропусков',
      hypothesis: 'Если есть по расписанию, голод вечером станет слабее.',
      success_metric: 'Все приёмы пищи отмечены пять дней из семи.',
      checklist: ['Собери еду с вечера', 'Отмечай приём сразу', 'Сравни голод в конце недели'],
    },
  },
  {
    id: 'sweets',
    title: 'Сладкое',
    when: 'было сладкое',
    trigger: 'В рационе было сладкое',
    holds: ({ evidence }) => evidence.nutrition.fast_carb_examples.length > 0,
    scale: 'hunger_1_5',
    archetype: 'Сладкое заметно влияет на голод',
    leverage: 'Сладкое после сытной еды действует мягче.',
    experiment: {
      title: 'Сладкое только после обеда',
      hypothesis: 'Если есть сладкое после сытной еды, голод не вернётся раньше времени.',
      success_metric: 'Голод вечером не выше 3 из 5.',
      checklist: ['Перенеси сладкое на конец обеда', 'Вечером выбери фрукты', 'Отметь голод'],
    },
  },
  {
    id: 'training',
    title: 'Тренировка',
    when: 'сделана тренировка',
    trigger: 'Тренировка сделана',
    // Completion is what counts: a planned but unfinished session puts the day among the others,
    // together with rest days.
    holds: ({ evidence }) => evidence.training.completed,
    scale: 'energy_1_5',
    archetype: 'Тренировки дают опору',
    leverage: 'Занятие по плану держит и остальной день.',
    experiment: {
      title: 'Занятия в одно и то же время',
      hypothesis: 'Если не переносить тренировки, энергии в эти дни будет больше.',
      success_metric: 'Энергия не ниже 4 из 5 в дни занятий.',
      checklist: ['Назначь время на неделю', 'Собери сумку с вечера', 'Отметь энергию'],
    },
  },
];

/** A smaller difference of average marks is no pattern. */
const NOTICEABLE = 0.5;
/**
 * Applies to both sides of the split. It also keeps `averageMark` from getting an empty list and
 * returning NaN.
 */
const FEWEST_DAYS = 2;

export interface Contrast {
  condition: Condition;
  /** Those on which it holds, and the others. */
  days: ReviewedDay[];
  others: ReviewedDay[];
  /**
   * Average on the days of the condition minus that on the others. The sign is kept, and whether
   * plus is good depends on the scale.
   */
  difference: number;
  tone: Tone;
  summary: string;
}

/** Conditions that set days apart, the strongest first. */
export function contrastsIn(all: ReviewedDay[]): Contrast[] {
  // Conditions are tested independently, so one day may count for several of them, and an empty
  // list of days gives no contrasts.
  return CONDITIONS.flatMap((condition) => {
    const days = all.filter(condition.holds);
    const others = all.filter((day) => !condition.holds(day));
    if (days.length < FEWEST_DAYS || others.length < FEWEST_DAYS) return [];
    const [mark, otherMark] = [averageMark(days, condition.scale), averageMark(others, condition.scale)];
    const difference = mark - otherMark;
    // Averages of 3.5 and 2.5 differ by 1 and stay; 3.2 and 3.0 differ by 0.2 and are dropped.
    // Exactly 0.5 stays.
    if (Math.abs(difference) < NOTICEABLE) return [];
    // Hunger is better low and energy better high. Hunger at 3.5 against 2.5 is worse by +1,
    // energy at 3.0 against 3.6 is worse by -0.6; both become "warn". A new outcome that is better
    // low needs its own case here.
    const isWorse = condition.scale === 'hunger_1_5' ? difference > 0 : difference < 0;
    return {
      condition,
      days,
      others,
      difference,
      tone: isWorse ? ('warn' as const) : ('good' as const),
      summary: `${SCALES[condition.scale]}: в среднем ${formatNumber(mark)} из 5, в другие дни ${formatNumber(otherMark)}.`,
    };
  }).sort((a, b) => Math.abs(b.difference) - Math.abs(a.difference));
}
