/*
 * Turns a run of reviewed days into one summary: a portrait, groups of similar days, recurring
 * patterns, comparisons, trends and an experiment for the week. archiveBrief is the way in; it
 * finds the contrasts once and hands them to the other builders. The first contrast is treated as
 * the main one and sets the headline and the experiment, so the order in which contrastsIn returns
 * them matters. The days have to come newest first, because the trends take the latest week from
 * the front. Nothing is stored or changed.
 */
import { formatGrouped, formatNumber } from '@/lib/numbers';
import { plural } from '@/lib/plural';
import { average, averageMark, kcalOf, SCALE_KEYS, SCALES, stepsIn } from './comparison';
import { contrastsIn, QUESTIONS, type Contrast } from './conditions';
import { kindOf } from './dayKinds';
import { findingsOf, isHelp, isTrouble, type Finding } from './findings';
import type { ReviewedDay } from './reviews';

/**
 * Also the least number of evenings before the latest week that trends will compare with.
 */
const DAYS_FOR_BRIEF = 3;
/**
 * Confidence of the portrait: strong from 10 days, medium from 5 to 9, weak below that.
 */
const DAYS_FOR_STRONG = 10;
const DAYS_FOR_MEDIUM = 5;
const DAYS_OF_TREND = 7;
/**
 * In points of the average mark out of 5; a smaller shift isn't reported.
 */
const NOTICEABLE_TREND = 0.4;

const ymdsOf = (days: ReviewedDay[]) => days.map(({ day }) => day);
const countOf = (count: number) => `${count} ${plural(count, 'день', 'дня', 'дней')}`;

/** How often each finding was made on those days, the most frequent first. */
function frequent(days: ReviewedDay[], wanted: (finding: Finding) => boolean) {
  // Counted by title, so findings that share a title add up.
  const counts = new Map<string, number>();
  for (const { title } of days.flatMap(findingsOf).filter(wanted)) {
    counts.set(title, (counts.get(title) ?? 0) + 1);
  }
  // At most two are returned. The sort is stable, so of equally frequent findings the one met
  // first stays ahead.
  return [...counts].sort(([, a], [, b]) => b - a).slice(0, 2);
}

function clustersOf(days: ReviewedDay[]) {
  // The map leaves one kind for each id, in the order in which the ids first appear.
  const kinds = [...new Map(days.map(kindOf).map((kind) => [kind.id, kind])).values()];
  return kinds
    .map(({ id, title, tone, reason }) => {
      const alike = days.filter((day) => kindOf(day).id === id);
      // The biggest group goes first; archiveBrief relies on that for its headline.
      return { id, title, tone, count: alike.length, why: reason, days: ymdsOf(alike) };
    })
    .sort((a, b) => b.count - a.count);
}

function patternCard({ condition, tone, days }: Contrast) {
  // The condition's own finding is left out, since it would only repeat the card's title. The rest
  // must occur on at least half of the days: 3 of 5, or 2 of 4. The cut to two in frequent comes
  // before this test.
  const notes = (wanted: (finding: Finding) => boolean) =>
    frequent(days, (finding) => finding.id !== condition.id && wanted(finding))
      .filter(([, count]) => count * 2 >= days.length)
      .map(([title, count]) => ({ title, body: `${count} из ${days.length} таких дней.` }));
  return {
    id: condition.id,
    title: condition.title,
    tone,
    count: days.length,
    days: ymdsOf(days),
    breaks: notes(isTrouble),
    helps: notes(isHelp),
    next_probe: condition.experiment.hypothesis,
  };
}

/** The same days from another side: how much was eaten on them. */
function comparison({ condition, days, others }: Contrast) {
  // Days with 0 kcal are filtered out on both sides, so that days without logged food don't pull
  // the averages down.
  const [kcal, otherKcal] = [days, others].map((some) => average(some.map(kcalOf).filter(Boolean)));
  // The empty list makes flatMap skip this contrast when either side has no average to compare.
  if (!kcal || !otherKcal) return [];
  // The sign picks the word and the title shows the absolute value: 1,800 against 2,000 is -200,
  // so the title says 200 less.
  const difference = Math.round(kcal - otherKcal);
  return {
    id: condition.id,
    lens: condition.trigger,
    title: `${difference < 0 ? 'Меньше' : 'Больше'} на ${formatGrouped(Math.abs(difference))} ккал`,
    tone: 'personal',
    count: days.length,
    body: `В среднем ${formatGrouped(kcal)} ккал, в другие дни ${formatGrouped(otherKcal)}.`,
    read: 'Считается только отмеченная еда.',
    watch: condition.experiment.success_metric,
    days: ymdsOf(days),
  };
}

/** Days on which a condition held, and its usual company stayed away. */
function exceptions({ condition: { scale, title }, days, others }: Contrast) {
  // A day is an exception when its mark lies closer to the average of the other days than to that
  // of its own group. With averages of 4 and 2, a mark of 2 is one, but a mark of 3 lies halfway
  // and isn't.
  const [usual, other] = [averageMark(days, scale), averageMark(others, scale)];
  return days
    .filter(({ answers }) => Math.abs(answers[scale] - other) < Math.abs(answers[scale] - usual))
    .map(({ day, answers }) => ({
      ymd: day,
      tone: 'personal',
      title: `Исключение: ${title.toLowerCase()}`,
      body: `${SCALES[scale]}: ${answers[scale]} из 5, обычно в такие дни ${formatNumber(usual)}.`,
    }));
}

function portrait(days: ReviewedDay[], contrasts: Contrast[]) {
  // Undefined when no contrast was found: the headline and archetype then have fallback texts, and
  // leverage and challenge are left undefined.
  const [main] = contrasts;
  const inAll = `в среднем за ${countOf(days.length)}`;
  // May be empty; the evidence then goes without its line on steps.
  const steps = stepsIn(days);
  const texts = (wanted: (finding: Finding) => boolean) =>
    frequent(days, wanted).map(([title, count]) => `${title}: ${countOf(count)}`);
  return {
    headline: main
      ? `Сильнее других выделяются дни, когда ${main.condition.when}. ${main.summary}`
      : 'Твои дни похожи друг на друга.',
    archetype: main?.condition.archetype ?? 'Ровный режим',
    confidence:
      days.length >= DAYS_FOR_STRONG ? 'strong' : days.length >= DAYS_FOR_MEDIUM ? 'medium' : 'weak',
    days_observed: days.length,
    evidence: [
      { label: 'сон', value: `${formatNumber(averageMark(days, 'sleep_1_5'))} из 5`, hint: inAll },
      { label: 'энергия', value: `${formatNumber(averageMark(days, 'energy_1_5'))} из 5`, hint: inAll },
      { label: 'голод', value: `${formatNumber(averageMark(days, 'hunger_1_5'))} из 5`, hint: inAll },
      ...(steps.length > 0
        ? [{ label: 'шаги', value: formatGrouped(average(steps)), hint: 'в среднем за день' }]
        : []),
    ],
    leverage: main?.condition.leverage,
    condition_lenses: contrasts.map(({ condition, tone, days: held, summary }) => ({
      id: condition.id,
      trigger: condition.trigger,
      tone,
      count: held.length,
      shift: summary,
      watch: condition.experiment.hypothesis,
      days: ymdsOf(held),
    })),
    counterexamples: contrasts.flatMap(exceptions),
    challenge: main && {
      title: 'Проверка портрета',
      body: main.condition.experiment.hypothesis,
      checks: main.condition.experiment.checklist,
    },
    strengths: texts(isHelp),
    risks: texts(isTrouble),
    communication: 'С тобой лучше говорить фактами: сначала что видно, потом один совет.',
    privacy_line: 'Портрет построен из твоих вечерних карт. Другие участники его не видят.',
  };
}

function experiment([main]: Contrast[]) {
  // With nothing that stands out, there is no condition to test, so the week's task is to keep the
  // routine and go on marking evenings.
  if (!main) {
    return {
      title: 'Ещё одна ровная неделя',
      body: 'Дни похожи друг на друга. Сохрани распорядок и отмечай вечера.',
      evening_question: 'Что сегодня отличалось от обычного дня?',
    };
  }
  // The condition's own experiment is spread first, and the fields written after it win over any
  // of the same name.
  const { title, trigger, experiment: test, scale } = main.condition;
  return {
    ...test,
    basis_title: title,
    trigger: `${trigger}.`,
    evening_question: QUESTIONS[scale],
  };
}

/** The latest week of evenings against those before it. */
function trends(days: ReviewedDay[]) {
  const [latest, before] = [days.slice(0, DAYS_OF_TREND), days.slice(DAYS_OF_TREND)];
  // With 9 days only 2 lie before the latest week, which is too few, so signals appear from the
  // 10th day on.
  if (before.length < DAYS_FOR_BRIEF) return [];
  return SCALE_KEYS.flatMap((scale) => {
    const [now, then] = [averageMark(latest, scale), averageMark(before, scale)];
    if (Math.abs(now - then) < NOTICEABLE_TREND) return [];
    // For hunger a rise is bad, so the test is turned round: from 3 to 4 is a warning there, but
    // good news on the other scales.
    const isBetter = now > then === (scale !== 'hunger_1_5');
    return {
      tone: isBetter ? 'good' : 'warn',
      title: `${SCALES[scale]}: ${now > then ? 'выше' : 'ниже'}, чем раньше`,
      body: `За последние ${latest.length} карт в среднем ${formatNumber(now)} из 5, до этого ${formatNumber(then)}.`,
    };
  });
}

/** What the archive says as a whole, from its third day on. */
export function archiveBrief(days: ReviewedDay[]) {
  if (days.length < DAYS_FOR_BRIEF) return undefined;
  const contrasts = contrastsIn(days);
  // The list isn't empty here, because at least three days have passed the check above and each
  // belongs to a kind.
  const [cluster] = clustersOf(days);
  return {
    headline: `Чаще всего встречается «${cluster?.title}»: ${cluster?.count} из ${countOf(days.length)}.`,
    user_profile: portrait(days, contrasts),
    clusters: clustersOf(days),
    pattern_memory: {
      headline: contrasts.length > 0 ? undefined : 'Повторов пока не видно.',
      cards: contrasts.map(patternCard),
    },
    condition_comparisons: contrasts.flatMap(comparison),
    depth_note: {
      title: 'На чём держится вывод',
      body: `Вечерних карт: ${days.length}. Совпадение оценок ещё не доказывает причину.`,
    },
    signals: trends(days),
    weekly_experiment: experiment(contrasts),
  };
}
